import { globalNavigator } from '@/core/navigator'
import { notices } from '@/core/notices'

/** The open pages, the lowest first. */
export const paths = () => globalNavigator.pages.map(({ path }) => path)

/** What the alerts say that nobody has closed yet. */
export const texts = () => notices.alerts.map(({ text }) => text)

import { showAlert } from '@/core/notices'
import { ENGLISH, SUBJECTS } from '../subjects'

interface Test {
  subjectId?: number
  isOral?: boolean
  templateType?: number
}

const ORAL_TEMPLATE = 4

/**
 * The page that plays a test; undefined for a subject without a player. A course that was opened by a link names no
 * subject: it starts in the English player, which opens the right one once the test has loaded.
 */
export function playerPage({ subjectId = ENGLISH, isOral, templateType }: Test): string | undefined {
  const isSpoken = subjectId === ENGLISH && (isOral || templateType === ORAL_TEMPLATE)
  return isSpoken ? 'pages/templates/templateOral' : SUBJECTS[subjectId]?.player
}

/** The platform may have subjects that this version of the app does not know. */
export const tellNoPlayer = () => showAlert('提示', '这份练习在这里做不了，问问老师吧~')

/** Opens the player of a test in the caller's way, or says that there is none. */
export async function openPlayer<Opened>(test: Test, open: (player: string) => Promise<Opened>) {
  const player = playerPage(test)
  if (player) return open(player)
  tellNoPlayer()
  return undefined
}

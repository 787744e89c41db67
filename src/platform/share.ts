import { Share } from '@capacitor/share'

export interface SharedPage {
  title: string
  description: string
  url: string
}

/** The system's own sheet, in which WeChat and QQ stand if they are installed. Some browsers have none. */
export const canShare = async () => (await Share.canShare()).value

/** Rejects on failure, but not when the pupil cancels. */
export async function sharePage({ title, description, url }: SharedPage) {
  try {
    await Share.share({ title, text: description, url })
  } catch (error) {
    const { name, message } = error as Error
    if (name !== 'AbortError' && message !== 'Share canceled') throw error
  }
}

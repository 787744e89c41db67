import { rootConfig } from '@/core/config'

interface HostedVideoOptions {
  width: string
  height: string
  vid: string
  flashvars: { interaction_img_height?: string; wmode?: string; autoplay?: boolean }
  /** The token that allows one playback. */
  playsafe?: string
  forceH5?: boolean
}

export interface HostedVideoPlayer {
  j2s_pauseVideo(): void
}

declare global {
  interface Window {
    /** Unset until the script of the hosted player has run. */
    polyvObject?: (selector: string) => { videoPlayer(options: HostedVideoOptions): HostedVideoPlayer }
    /** The hosted player calls these two. */
    s2j_onPlayerInitOver?: (vid: string) => void
    s2j_onPlayStart?: (vid: string) => void
  }
}

const LIMIT = 15_000

function fetchPlayer() {
  const { hostedVideoScript, hostedVideoDigest } = rootConfig
  const script = document.createElement('script')
  return new Promise<void>((resolve, reject) => {
    // A foreign script could read the pupil's token: only the reviewed version may run.
    if (!hostedVideoDigest) throw new Error('hosted video: no digest configured, script not loaded')
    script.src = hostedVideoScript
    script.integrity = hostedVideoDigest
    script.crossOrigin = 'anonymous'
    script.onload = () => resolve()
    script.onerror = reject
    setTimeout(reject, LIMIT, new Error('hosted video: the script does not come'))
    document.head.append(script)
  })
}

let player: Promise<void> | undefined

/** Loads the hosted player once; after a failure the next call retries. */
export async function loadHostedVideo() {
  if (window.polyvObject) return
  player ??= fetchPlayer()
  try {
    await player
  } catch (error) {
    player = undefined
    throw error
  }
}

/** Draws a video in place of the one before, which ends. */
export function drawHostedVideo(selector: string, options: Partial<HostedVideoOptions> & { vid: string }) {
  document.querySelector(selector)?.firstElementChild?.remove()
  return window.polyvObject?.(selector).videoPlayer({
    width: '100%',
    height: '100%',
    ...options,
    flashvars: { interaction_img_height: '120', wmode: 'opaque', ...options.flashvars },
  })
}

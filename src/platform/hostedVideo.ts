import { rootConfig } from '@/core/config'

export interface HostedVideoOptions {
  width: string
  height: string
  vid: string
  flashvars: { interaction_img_height: string; wmode: string; autoplay?: boolean }
  /** The token that allows one playback. */
  playsafe?: string
  forceH5?: boolean
}

export interface HostedVideoPlayer {
  j2s_pauseVideo(): void
}

declare global {
  interface Window {
    /** Absent until the outside player's script has run. */
    polyvObject?: (selector: string) => { videoPlayer(options: HostedVideoOptions): HostedVideoPlayer }
    /** The outside player calls these two. */
    s2j_onPlayerInitOver?: (vid: string) => void
    s2j_onPlayStart?: (vid: string) => void
  }
}

let isAsked = false

/** Fetches the outside player once in a run of the app; nothing waits for it. */
export function loadHostedVideo() {
  if (isAsked) return
  isAsked = true
  const { hostedVideoScript, hostedVideoDigest } = rootConfig
  // Someone else's script runs beside the pupil's token: only the one that was looked at may.
  if (!hostedVideoDigest) return console.warn('hosted video: no digest configured, script not loaded')
  const script = document.createElement('script')
  script.src = hostedVideoScript
  script.integrity = hostedVideoDigest
  script.crossOrigin = 'anonymous'
  document.head.append(script)
}

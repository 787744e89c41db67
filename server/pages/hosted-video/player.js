/*
 * Stands in for the outside video service: the same calls, and a boat that crosses the bay in twelve seconds
 * in place of a film.
 */
const LENGTH = 12000

const SCENE = `
  <svg viewBox="0 0 320 180" width="100%" height="100%" preserveAspectRatio="xMidYMid slice" aria-hidden="true">
    <rect width="320" height="180" fill="#bfe6ff"/>
    <circle data-part="sun" cx="40" cy="112" r="18" fill="#fac814"/>
    <path d="M0 112q40-34 90-10t110-6 120 12v72H0z" fill="#9bd8a8"/>
    <rect y="118" width="320" height="62" fill="#33b0fc"/>
    <g data-part="boat">
      <path d="M-26 122h56l-10 16h-36z" fill="#ff8a5c"/>
      <path d="M2 118V74l26 38zM-4 116V84l-18 28z" fill="#fff"/>
    </g>
    <path d="M0 146q10-7 20 0t20 0 20 0 20 0 20 0 20 0 20 0 20 0 20 0 20 0 20 0 20 0 20 0 20 0 20 0 20 0v34H0z" fill="#1a93de"/>
  </svg>`

const box = (css, content = '') => `<div style="position:absolute;${css}">${content}</div>`

function videoPlayer(selector, { vid, width, height }) {
  const player = document.createElement('div')
  player.style.cssText = `position:relative;overflow:hidden;width:${width};height:${height};background:#234;cursor:pointer`
  player.innerHTML =
    SCENE +
    box(
      'left:0;right:0;bottom:0;height:6px;background:#fff8',
      box('inset:0;background:#fac814;transform-origin:0'),
    ) +
    '<button type="button" aria-label="播放视频" style="position:absolute;inset:0;margin:auto;width:64px;height:64px;border:0;border-radius:50%;background:#0008;color:#fff;font-size:26px">▶</button>'
  const bar = player.querySelector(':scope > div')
  document.querySelector(selector).append(player)

  const button = player.querySelector('button')
  const movements = [
    [player.querySelector('[data-part=boat]'), ['translateX(20px)', 'translateX(300px)']],
    [player.querySelector('[data-part=sun]'), ['none', 'translate(120px, -80px)']],
    [bar.firstChild, ['scaleX(0)', 'scaleX(1)']],
  ].map(([element, transform]) => element.animate({ transform }, { duration: LENGTH, fill: 'both' }))

  function pause() {
    for (const movement of movements) movement.pause()
    button.hidden = false
  }

  function play() {
    const isStart = !movements[0].currentTime || movements[0].playState === 'finished'
    for (const movement of movements) movement.play()
    button.hidden = true
    if (isStart) window.s2j_onPlayStart?.(vid)
  }

  pause()
  movements[0].onfinish = () => {
    button.hidden = false
  }
  player.onclick = () => (button.hidden ? pause() : play())
  setTimeout(() => window.s2j_onPlayerInitOver?.(vid))
  return { j2s_pauseVideo: pause }
}

window.polyvObject = selector => ({ videoPlayer: options => videoPlayer(selector, options) })

/**
 * The few colours of every picture: those of the app, and softer tints of them. Words and icons that stand
 * for an action, for right or for wrong have the deep tones of the app's texts.
 */
export const colour = {
  action: '#0a70c8',
  rightDeep: '#187a3c',
  wrongDeep: '#c92c2c',
  blue: '#33b0fc',
  deep: '#1a93e4',
  sky: '#d9f0ff',
  mist: '#eef8ff',
  right: '#5dd882',
  wrong: '#ff6767',
  blush: '#ff9d9d',
  star: '#fac814',
  amber: '#eda90b',
  wood: '#ffe9c4',
  text: '#333',
  quiet: '#636363',
  faint: '#999',
  line: '#dfe5ea',
  ground: '#f8f8f8',
  white: '#fff',
}

/** The few colours of every picture: those of the app, and softer tints of them. */
export const colour = {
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
  quiet: '#999',
  line: '#dfe5ea',
  ground: '#f8f8f8',
  white: '#fff',
}

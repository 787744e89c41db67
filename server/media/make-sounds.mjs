// Speaks the listening texts of the sample tests: node server/media/make-sounds.mjs
// Needs espeak-ng and ffmpeg. The recordings are kept with the sources, so only changed texts call for it.
import { execFileSync } from 'node:child_process'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

const folder = import.meta.dirname
const texts = JSON.parse(readFileSync(join(folder, '../templates/spoken.json'), 'utf8'))
const VOICES = { W: 'en-gb+f2', M: 'en-gb-x-rp' }

/** Articles mark the words that the pupil has to write, as [1_Friday] or {2_eight}. */
const plain = text => text.replace(/[[{]\w+_([^\]}]+)[\]}]/g, '$1')

for (const [name, text] of Object.entries(texts)) {
  const parts = mkdtempSync(join(tmpdir(), 'sound-'))
  const files = text.split('\n').map((line, index) => {
    const [, who = 'W', words] = /^(?:([WM]): )?(.*)$/.exec(line)
    const file = join(parts, `${index}.wav`)
    execFileSync('espeak-ng', ['-v', VOICES[who], '-s', '135', '-g', '3', '-w', file, plain(words)])
    return file
  })
  // Half a second between the speakers, the same loudness for all recordings.
  const padded = files.map((_, index) => `[${index}]apad=pad_dur=0.5[p${index}]`).join(';')
  const joined = files.map((_, index) => `[p${index}]`).join('')
  const filter = `${padded};${joined}concat=n=${files.length}:v=0:a=1,loudnorm=I=-18`
  const inputs = files.flatMap(file => ['-i', file])
  const output = ['-ac', '1', '-ar', '22050', '-b:a', '32k', '-map_metadata', '-1', '-fflags', '+bitexact']
  const target = join(folder, 'resources', `${name}.mp3`)
  execFileSync('ffmpeg', ['-v', 'error', '-y', ...inputs, '-filter_complex', filter, ...output, target])
  rmSync(parts, { recursive: true })
}

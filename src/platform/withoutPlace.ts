/** The markers of a JPEG: its notes, among them the place, and the beginning of the picture itself. */
const NOTES = 0xe1
const PICTURE = 0xda

/**
 * A photograph tells where it was taken, often at the pupil's home. Blanks its notes, and keeps its size, which signatures
 * name. The plug-in has turned it upright, so nobody needs them.
 */
export async function withoutPlace(file: Blob) {
  const bytes = new Uint8Array(await file.arrayBuffer())
  const isJpeg = bytes[0] === 0xff && bytes[1] === 0xd8
  // Whatever comes before the picture has a marker of two bytes, then its length.
  for (let at = 2; isJpeg && bytes[at] === 0xff && bytes[at + 1] !== PICTURE; ) {
    const end = at + 2 + bytes[at + 2] * 256 + bytes[at + 3]
    if (bytes[at + 1] === NOTES) bytes.fill(0, at + 4, end)
    at = end
  }
  return new Blob([bytes], { type: file.type })
}

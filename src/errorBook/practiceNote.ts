import { ref } from 'vue'
import { changeRecord, readRecord } from '@/core/storedRecord'

/** Practices that are explained before they start. */
type Explained = 'consolidate' | 'wrongTopic'

const KEY = 'localData'

/** The pupil has chosen not to read it again. */
export const skipsNote = (name: Explained) => readRecord<Record<Explained, string>>(KEY)[name] === 'true'

export function noteSwitch(name: Explained) {
  const skips = ref(skipsNote(name))
  function toggle() {
    skips.value = !skips.value
    changeRecord(KEY, { [name]: String(skips.value) })
  }
  return { skips, toggle }
}

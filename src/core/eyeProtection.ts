import { computed, ref } from 'vue'
import { globalNavigator } from './navigator'
import { keep } from './storedRecord'

const KEY = 'isShowEyeProtect'

export const isEyeProtectionStored = () => localStorage.getItem(KEY) === 'true'

/** The pupil's switch, from the moment that home has read it. */
export const isModeOpen = ref(false)

/** The yellow tint over the whole app, as long as home is there; it fades in and out and lets every touch through. */
export const eyeProtectMode = computed(
  () => isModeOpen.value && globalNavigator.pages.some(({ path }) => path === 'pages/home'),
)

export function storeEyeProtection(isOn: boolean) {
  isModeOpen.value = isOn
  if (isOn) keep(KEY, 'true')
  else localStorage.removeItem(KEY)
}

import { ref } from 'vue'

/** The yellow tint over the whole app; it fades in and out and lets every touch through. */
export const eyeProtectMode = ref(false)

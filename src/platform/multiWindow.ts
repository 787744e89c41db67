import { registerPlugin } from '@capacitor/core'

interface MultiWindow {
  getState(): Promise<{ isMultiWindow: boolean }>
}

const plugin = registerPlugin<MultiWindow>('MultiWindow')

/** Whether the app shares the screen with another one. Rejects where the device can't tell, as in a browser. */
export const isMultiWindow = async () => (await plugin.getState()).isMultiWindow

import { common, type PlayerSettings } from '../player/settings'
import { oralModel } from './model'
import OralCard from './OralCard.vue'
import OralGroup from './OralGroup.vue'

export const oral: PlayerSettings = {
  ...common,
  questionComponent: ({ GroupType }) => (GroupType < 0 ? OralCard : OralGroup),
  model: oralModel,
  isLocked: () => true,
  // Some devices pause the app while they ask for the microphone.
  closesInBackground: false,
  hasGuides: false,
}

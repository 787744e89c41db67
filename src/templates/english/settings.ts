import { common, type PlayerSettings } from '../player/settings'
import { questionComponent } from './questions'

export const english: PlayerSettings = {
  ...common,
  questionComponent,
  sendsChannel: true,
  coverFor: 500,
  // A photographed dictation is written down word by word.
  isLocked: ({ homeworkType }) => homeworkType === 'OCR',
  hasGuides: true,
  returnsLoaded: true,
}

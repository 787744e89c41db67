import { common, type PlayerSettings } from '../player/settings'
import { questionComponent } from './questions'

export const english: PlayerSettings = {
  ...common,
  questionComponent,
  // A photographed dictation is written down word by word.
  isLocked: ({ homeworkType }) => homeworkType === 'OCR',
  returnsLoaded: true,
}

import { words } from '../player/questions/typedAnswers'
import type { PlayerSettings } from '../player/settings'
import { questionComponent } from './questions'

export const english: PlayerSettings = {
  questionComponent,
  typed: words,
  texts: {
    timeOver: '时间到了<br>下次要做快一点哟！！',
    refused: '您没有权限，请联系客服',
  },
  closesInBackground: true,
  // A photographed dictation is written down word by word.
  isLocked: ({ homeworkType }) => homeworkType === 'OCR',
  hasGuides: true,
  returnsLoaded: true,
}

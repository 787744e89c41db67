import type { Component } from 'vue'
import OptionArticle from '../player/questions/OptionArticle.vue'
import SingleQuestion from '../player/questions/SingleQuestion.vue'
import { type DisplayGroup, GroupType } from '../player/records'
import { common, type PlayerSettings } from '../player/settings'
import DictationPreview from '../wordDictation/DictationPreview.vue'
import WordDictation from '../wordDictation/WordDictation.vue'
import WritingGroup from '../writing/WritingGroup.vue'
import MediaGroup from './MediaGroup.vue'
import TypedArticle from './TypedArticle.vue'

const COMPONENTS: Record<number, Component> = {
  [GroupType.vocabulary]: SingleQuestion,
  [GroupType.audioSimpleBlank]: SingleQuestion,
  [GroupType.audioSimpleChoice]: SingleQuestion,
  [GroupType.audioComplexBlank]: TypedArticle,
  [GroupType.localFibArticle]: TypedArticle,
  [GroupType.reading]: OptionArticle,
  [GroupType.localChoiceArticle]: OptionArticle,
  [GroupType.video]: MediaGroup,
  [GroupType.audioComplexChoice]: MediaGroup,
  [GroupType.dictationPreview]: DictationPreview,
  [GroupType.wordDictation]: WordDictation,
  [GroupType.writing]: WritingGroup,
}

const isTyped = ({ GroupType: type, Article }: DisplayGroup) =>
  type === GroupType.reading && (Article?.ArticleType === 'C' || Article?.ArticleType === 'G')

export const english: PlayerSettings = {
  ...common,
  questionComponent: group => (isTyped(group) ? TypedArticle : COMPONENTS[group.GroupType]),
  // The words of a photographed dictation come one after the other.
  isLocked: ({ homeworkType }) => homeworkType === 'OCR',
  returnsLoaded: true,
}

import type { Component } from 'vue'
import OptionArticle from '../player/questions/OptionArticle.vue'
import SingleQuestion from '../player/questions/SingleQuestion.vue'
import { GroupType } from '../player/records'
import { common, type PlayerSettings } from '../player/settings'

const COMPONENTS: Record<number, Component> = {
  [GroupType.vocabulary]: SingleQuestion,
  [GroupType.reading]: OptionArticle,
}

export const chinese: PlayerSettings = {
  ...common,
  questionComponent: group => COMPONENTS[group.GroupType],
}

import type { Component } from 'vue'
import { registerQuestions } from '../player/registry'

/** Which component shows which kind of group. */
const COMPONENTS: Record<number, Component> = {}

registerQuestions(1, ({ GroupType }) => COMPONENTS[GroupType])

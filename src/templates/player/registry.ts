import type { Component } from 'vue'
import type { DisplayGroup } from './records'

type Choice = (group: DisplayGroup) => Component | undefined

const subjects = new Map<number, Choice>()

/** A subject says which component shows which kind of group. */
export const registerQuestions = (subjectId: number, choice: Choice) => subjects.set(subjectId, choice)

/** Nothing for kinds that the subject doesn't know: their page stays empty. */
export const questionComponent = (subjectId: number, group: DisplayGroup) => subjects.get(subjectId)?.(group)

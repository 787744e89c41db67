const NAMES = [
  'firstPage',
  'workCenter',
  'answerSheet',
  'questionNum',
  'questionRaise',
  'wholeSubmit',
  'completeSubmit',
  'singleSubmit',
  'vocabularySlide',
  'articleSlide',
  'questionArea',
  'taskReport',
  'gotoCorrect',
  'correctionReport',
]

/** What local storage holds once a pupil has seen the guides on the way to a test and in it. */
export const SEEN_GUIDES = {
  modelIdentity: JSON.stringify(Object.fromEntries(NAMES.map(name => [name, true]))),
}

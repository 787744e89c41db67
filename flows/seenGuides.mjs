const NAMES = [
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

/** What local storage holds once a pupil has seen the guides of the test player. */
export const SEEN_GUIDES = {
  modelIdentity: JSON.stringify(Object.fromEntries(NAMES.map(name => [name, true]))),
}

const NAMES = [
  'firstPage',
  'myZoneCount',
  'myZoneSetting',
  'setting',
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
  'playList',
  'classAchievement',
  'errBookSubject',
  'errBookBooks',
  'errList',
  'firstEnter',
  'powerStar',
  'zoneAchive',
]

/** What local storage holds once a pupil has seen the guides on the way to a test or a game, and in it. */
export const SEEN_GUIDES = {
  modelIdentity: JSON.stringify(Object.fromEntries(NAMES.map(name => [name, true]))),
}

/** What the server publishes so that nothing comes up on the home page by itself. */
export const QUIET_HOME = { advert: 'none', popup: false, checkedIn: true, familyBound: true }

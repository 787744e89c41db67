interface Subject {
  name: string
  /** The page that plays its tests. */
  player: string
}

/** What is taught, by the platform's ids. */
export const SUBJECTS: Record<number, Subject> = {
  1: { name: '英语', player: 'pages/templates/templateEnglish' },
  2: { name: '数学', player: 'pages/templates/templateMath' },
  3: { name: '语文', player: 'pages/templates/templateChinese' },
}

export const ENGLISH = 1
export const CHINESE = 3

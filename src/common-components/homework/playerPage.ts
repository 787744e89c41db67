interface Test {
  subjectId?: number
  isOral?: boolean
  templateType?: number
}

const ORAL_TEMPLATE = 4

const PLAYERS: Record<number, string> = {
  1: 'pages/templates/templateEnglish',
  2: 'pages/templates/templateMath',
  3: 'pages/templates/templateChinese',
}

/** The page that plays a test, whoever opens it; nothing for a subject without a player. */
export function playerPage({ subjectId = 0, isOral, templateType }: Test): string | undefined {
  if (subjectId === 1 && (isOral || templateType === ORAL_TEMPLATE)) return 'pages/templates/templateOral'
  return PLAYERS[subjectId]
}

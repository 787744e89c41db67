/** Kinds of question groups. */
export const GroupType = {
  /** Made by the client in front of a dictation, never sent. */
  dictationPreview: -19,
  vocabulary: 1,
  reading: 2,
  video: 3,
  WordRead: 4,
  GuessRead: 5,
  SentenceRead: 6,
  audioSimpleBlank: 7,
  audioSimpleChoice: 8,
  audioComplexChoice: 9,
  audioComplexBlank: 10,
  PassageRead: 11,
  Composition: 12,
  AnyConversation: 13,
  SceneConversation: 14,
  localFibArticle: 15,
  localChoiceArticle: 16,
  oralSound: 17,
  oralPictures: 18,
  wordDictation: 19,
  writing: 30,
} as const

export const QuestionType = {
  vocabularySingleOption: 1,
  vocabularyMultiOption: 2,
  vocabularyBlank: 3,
  sentenceChange: 4,
  readingOption: 5,
  clozeOption: 6,
  firstLetterBlank: 7,
  wordOption: 8,
  sentenceOption: 9,
  simpleListeningBlank: 13,
  simpleListeningSingleOption: 14,
  complexListeningSingleOption: 15,
  complexListeningBlank: 16,
  gapBlank: 17,
  wordBankBlank: 22,
  synonymOption: 23,
} as const

export interface Option {
  /** The accepted forms of a blank; a choice shows the first. */
  OptionText: string[]
  IsOptionCorrect: boolean
  IsSelectedByUser: boolean
  SortOrder: number
  InputType?: string
}

export interface Question {
  QuestionId: number
  QuestionText: string
  QuestionTypeId: number
  QuestionTypeTitle?: string
  /** The short name of its kind. */
  HomeworkQuestionTypeTitle?: string
  ImageResourceUUId?: string
  AudioResourceUUId?: string
  ArticleId?: number
  BlankId?: number
  BlankText?: string
  Options: Option[]
  /** The texts typed so far, one for each blank. */
  UserResponse: string[] | null
  IsQuestionCorrect: number | null
  FeedbackViewed?: boolean
  CorrectFeedback?: string
  IncorrectFeedback?: string
  Knowledge?: string
  CalculatedDifficultyLevel?: number
}

export interface ArticleBlank {
  BlankId: number
  Sequence: string
  BlankText: string
}

export interface Article {
  ArticleTitle?: string
  ArticleText: string
  ArticleType?: string
  ArticleTypeTitle?: string
  ArticleBlanks: ArticleBlank[]
  ArticleQuestions: Question[]
  AudioResourceUUId?: string
  FeedbackViewed: boolean
}

export type VideoVariantName = 'Subtitle' | 'NoSubtitle'

interface VideoVariant {
  Sid: string | null
  Source: string
  /** Valid for one playback. */
  token?: string
}

export interface Video {
  VideoInfo: Record<VideoVariantName, VideoVariant | ''> & {
    active?: VideoVariantName
    /** The player failed to load. */
    failed?: boolean
  }
  VideoQuestions: Question[]
  FeedbackViewed: boolean
}

interface Audio {
  AudioInfo: { AudioResourceUUId: string }
  AudioQuestions: Question[]
  FeedbackViewed: boolean
}

export interface QuestionGroup {
  GroupType: number
  UserTimeSpent: number
  Question?: Question
  Article?: Article
  Video?: Video
  Audio?: Audio
}

export interface Agreement {
  title: string
  /** Paragraphs before the first section; the emphasised one says what agreeing means. */
  opening: string[]
  emphasis?: string
  /** The headings once more at the top, for a long text. */
  contents?: boolean
  /** Clauses are numbered by their places: 1.1, 1.2 and so on. */
  sections: { heading: string; clauses: string[] }[]
}

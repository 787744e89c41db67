import type { Option, Question, SubmitQuestion } from './records'

/** The letter of an option by its place; none after "Z". */
export const letterOf = (index: number) => (index < 26 ? String.fromCharCode(65 + index) : '')

/** The options of a question, chosen as the payload has it: nothing else remembers a choice. */
export const optionsOf = ({ Options }: Question, { UserResponse }: SubmitQuestion): Option[] =>
  Options.map(option => ({ ...option, IsSelectedByUser: UserResponse.includes(option.SortOrder) }))

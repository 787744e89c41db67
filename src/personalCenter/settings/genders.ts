/** `code` stands in user records, `label` on the screen, `name` in requests. */
export const GENDERS = [
  { code: 1, label: '男', name: 'male' },
  { code: 2, label: '女', name: 'female' },
] as const

export const genderFilter = (gender?: number) => GENDERS.find(({ code }) => code === gender)?.label ?? ''

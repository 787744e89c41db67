/** Symbols, blanks and letters of other scripts are allowed, Chinese characters are not. */
export const obeysPasswordRule = (password: string) =>
  password.length >= 8 &&
  password.length <= 20 &&
  /[0-9]/.test(password) &&
  /[a-z]/i.test(password) &&
  !/[\u4e00-\u9fa5]/.test(password)

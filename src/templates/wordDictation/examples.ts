interface Example {
  picture: string
  text: string
}

const picture = (name: string) => `images/templates/wordDictation/${name}.png`

/** How words have to be written, so that they can be read. */
export const WRITING: Example[] = [
  { picture: picture('01writeCode1'), text: '按题号顺序作答，一行只写一个。' },
  { picture: picture('01writeCode2'), text: '书写端正，字母之间不要连在一起。' },
  { picture: picture('01writeCode3'), text: '写错了用横线划掉，在旁边重新写。' },
  { picture: picture('01writeCode4'), text: '容易混淆的字母要写清楚。' },
]

export const PHOTOGRAPHS: Example[] = [
  { picture: picture('photoDesc1'), text: '正对纸张，竖向拍摄。' },
  { picture: picture('photoDesc2'), text: '画面里只有作答的纸。' },
  { picture: picture('photoDesc3'), text: '光线均匀，文字清晰。' },
]

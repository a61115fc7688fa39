const SEGMENTER = new Intl.Segmenter('zh', { granularity: 'word' })

const MARKUP = /<[^>]*>/g
/** "多少钱" is no search word, but "票多少钱" asks for the ticket price. */
const FARE = /票多少钱/g

/** Too common to be searched for. */
const STOP_WORDS = new Set(
  (
    '请问 景区 公园 你们 我们 我的 你的 一个 一条 一下 一些 什么 怎么 怎样 如何 哪里 哪儿 多少 多少钱 多久 几点 ' +
    '什么时候 何时 为什么 哪些 时间 可以 能不能 可不可以 是不是 有没有 没有 需要 是否 推荐 告诉 知道 现在 今天 今日 ' +
    '时候 这里 那里 还是 以及 如果 人 天 玩 ' +
    'the is are in at of to and for you can do how what where when there'
  ).split(' '),
)
const PARTICLES =
  '一二两三的了吗呢呀啊吧么我你您他她它有没是在去到来从走坐开把被和与就都也很还要想能会让给个条些多几哪那这不带'

/**
 * The words of a text that are worth searching. Neighbouring single characters are joined: the segmenter splits
 * words that it doesn't know, such as "客" and "流".
 */
export function wordsOf(text: string): string[] {
  const words: string[] = []
  let singles = ''
  const plain = text.replace(MARKUP, ' ').replace(FARE, '票 票价').toLowerCase()
  for (const { segment, isWordLike } of SEGMENTER.segment(plain)) {
    if (isWordLike && segment.length === 1 && !PARTICLES.includes(segment)) {
      singles += segment
      continue
    }
    words.push(singles)
    singles = ''
    if (isWordLike && segment.length > 1) words.push(segment)
  }
  words.push(singles)
  return [...new Set(words)].filter((word) => word && !STOP_WORDS.has(word))
}

// No server offers articles, so the page shows this one.
const remarks = [
  '布置得真温馨，学到了。',
  '夜灯这个办法很实用。',
  '回家模式每天都在用。',
  '期待更多这样的分享。',
]

export const sampleArticle = {
  pictures: Array<string>(3).fill('/static/foundImgs/f-d-img.png'),
  title: '让灯光跟着一天的节奏走',
  text: '清晨让窗帘缓缓打开，傍晚把客厅调成柔和的暖光，夜里只留一盏走廊的小灯。把这些习惯存成场景，家就会在恰好的时候，变成你喜欢的样子。',
  published: '2024-05-18 09:30',
  likes: 888,
  comments: Array.from({ length: 12 }, (_, index) => ({
    account: String(10020301 + index * 137),
    text: remarks[index % remarks.length],
  })),
}

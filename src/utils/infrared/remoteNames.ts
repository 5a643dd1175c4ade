const UNWANTED = /[`@~!#$^&*()=|{}':;,[\].<>/?_\-！￥…（）—【】‘；：”“。，、？\u{10000}-\u{10FFFF}]/gu

/** The name of an appliance or a learned button without punctuation and emoji. */
export const cleanRemoteName = (text: string) => text.replace(UNWANTED, '')

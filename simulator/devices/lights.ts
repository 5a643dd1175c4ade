/*
 * Lists the lights of both homes, from plain switches to lamps with brightness, colour temperature
 * and colour. Each function list is what sets one lamp apart from another, and a few entries add
 * an option for an offline lamp, a special status or a group.
 */
import { defineFamily, device, level, power } from '../kit'

const brightness = (value: number) => level('亮度', 0, 100, value)
const warmth = (kelvin: number) => level('色温', 2700, 6500, kelvin)
/**
 * The range ends at 0xffff, which is 65535. Lamps of category 53 need values up to 0xffffff and
 * therefore call level directly.
 */
const colour = (value: number) => level('颜色', 0, 0xffff, value)

/**
 * Names serve as references: the group 二楼夜灯组 finds its members by name, and scenes.ts names lamps
 * such as 玄关灯 and 客厅吊灯 in its actions. A renamed lamp has to be renamed there too.
 */
export default defineFamily({
  wifi: [
    device('客厅吊灯', '客厅', 31, [power(true), brightness(80), warmth(4000)]),
    device('电视墙灯带', '客厅', 29, [power(true), brightness(60), warmth(3500), colour(0x14c0)]),
    device('沙发射灯', '客厅', 41, [power(), brightness(50), warmth(3000)]),
    device('餐厅吊灯', '餐厅', 28, [power(true), brightness(65)]),
    device('厨房灯', '厨房', 8, [power()]),
    device('玄关灯', '玄关', 8, [power()]),
    device('镜前灯', '卫生间', 47, [power(), brightness(100)]),
    device('主卧吸顶灯', '主卧', 31, [power(), brightness(40), warmth(3000)]),
    device('床头灯', '主卧', 28, [power(true), brightness(20)]),
    device('次卧灯', '次卧', 31, [power(), brightness(70), warmth(4500)]),
    device('书房台灯', '书房', 31, [power(true), brightness(90), warmth(5000)]),
    device('星空氛围灯', '影音室', 53, [
      power(true),
      brightness(70),
      warmth(4000),
      level('颜色', 0, 0xffffff, 0xaaccff),
      level('白光', 0, 255, 0),
    ]),
    device('次卧暖光灯', '次卧', 31, [power(true), warmth(4000)]),
    device('影音室彩球灯', '影音室', 29, [power(true), colour(0x54ff)]),
    device('书房屏控灯', '书房', 28, [power(), brightness(50)], { model: 'androidlight' }),
    device('阳台灯', '阳台', 8, [power()], { online: false }),
    device('花架灯', '阳台', 28, [power(), brightness(50)], { status: 2 }),
    device('二楼夜灯组', '主卧', 31, [power(), brightness(40), warmth(3000)], {
      members: ['主卧吸顶灯', '次卧灯'],
    }),
  ],
  knx: [
    device('公寓主灯', '客厅', 28, [power(true), brightness(70)]),
    device('公寓灯带', '客厅', 53, [power(), brightness(60), level('颜色', 0, 0xffffff, 0x14c0ff)]),
    device('公寓餐灯', '餐厅', 8, [power()]),
    device('公寓卧室灯', '主卧', 31, [power(), brightness(40), warmth(3000)]),
  ],
})

/*
 * Checks how an address text is split into its parts and joined again, and which names the region
 * table behind it offers.
 */
import { expect, test } from 'vitest'
import { joinAddress, parseAddress } from './address'
import { citiesOf, provinceNames, regionTable } from './regions'

// Without a province no city is looked up, so "广州市" ends up in the district. The two long rows
// show the length limit: 13 characters ending in "区" are a district, 14 stay in the detail.
test.each([
  ['浙江省杭州市西湖区文三路90号', '浙江', '杭州市', '西湖区', '', '文三路90号'],
  ['北京市朝阳区建国路', '北京', '', '朝阳区', '', '建国路'],
  ['广西壮族自治区南宁市青秀区', '广西', '南宁市', '青秀区', '', ''],
  ['广西南宁青秀区', '广西', '南宁市', '青秀区', '', ''],
  [
    ' 浙江省 杭州市 余杭区 仓前街道 文一西路 969 号 ',
    '浙江',
    '杭州市',
    '余杭区',
    '仓前街道',
    '文一西路 969 号',
  ],
  ['湖北省神农架林区木鱼镇香溪源路', '湖北', '神农架林区', '', '木鱼镇', '香溪源路'],
  ['广州市天河区体育西路', '', '', '广州市天河区', '', '体育西路'],
  ['上海市浦东新区张江镇', '上海', '', '浦东新区', '张江镇', ''],
  ['区府路1号', '', '', '', '', '区府路1号'],
  ['一二三四五六七八九十甲乙丙区', '', '', '', '', '一二三四五六七八九十甲乙丙区'],
  ['一二三四五六七八九十甲乙区', '', '', '一二三四五六七八九十甲乙区', '', ''],
  ['Pier 39, San Francisco', '', '', '', '', 'Pier 39, San Francisco'],
  ['  ', '', '', '', '', ''],
])('parseAddress splits %j', (text, province, city, district, town, detail) =>
  expect(parseAddress(text)).toEqual({ province, city, district, town, detail }),
)

test('joinAddress leaves out empty parts', () =>
  expect(joinAddress({ province: '北京', city: '', district: '朝阳区', town: ' ' })).toBe('北京朝阳区'))

test('the region table lists 34 provinces and 368 cities', () => {
  expect(provinceNames()).toHaveLength(34)
  expect(provinceNames().slice(-3)).toEqual(['香港', '澳门', '台湾'])
  expect(regionTable.flatMap((region) => region.cities)).toHaveLength(368)
  expect(citiesOf('重庆')).toEqual(['重庆市'])
  expect(citiesOf('湖北')).toContain('仙桃市')
  expect(citiesOf('新疆')).not.toContain('石河子市')
  // Only short province names are keys; the full name finds nothing.
  expect(citiesOf('浙江省')).toEqual([])
})

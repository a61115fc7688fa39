/*
 * Defines the stored form of a persona and the three that exist at the start: one of each avatar
 * type, of which the video one has status 0 and no video address.
 */
import type { AiPersona, AiPersonaWrite } from '../../../src/core/records/ec/assistant'
import { sceneryOf } from '../../core/scenery'
import { records } from '../../core/world'

/**
 * The media addresses come on top of what a client writes; among the seeds, 岩伯 alone has one.
 */
export interface Persona extends AiPersonaWrite, Pick<AiPersona, 'imageUrl' | 'videoUrl' | 'videoCoverUrl'> {
  id: number
  /**
   * True for a single seed, 潮音.
   */
  isDefault: boolean
}

/** The digital guides that can present the assistant. */
export const personas = records<Persona>(
  'id',
  () => [
    {
      personaName: '潮音',
      avatarType: 'SVG',
      welcomeText: '你好，我是潮音。想知道怎么逛、几点退潮，或者查一查订单，都可以问我。',
      voiceDesc: '温柔女声，语速适中',
      tags: '讲解,路线推荐,订单查询,潮汐提醒',
      status: 1,
      isDefault: true,
    },
    {
      personaName: '岩伯',
      avatarType: 'IMAGE',
      welcomeText: '我在海边走了四十年，岩石里的故事我来讲。',
      voiceDesc: '沉稳男声',
      tags: '地质讲解、民俗',
      status: 1,
      isDefault: false,
      imageUrl: sceneryOf('岩伯'),
    },
    {
      personaName: '小鹬',
      avatarType: 'VIDEO',
      welcomeText: '',
      voiceDesc: '',
      tags: '观鸟|亲子',
      status: 0,
      isDefault: false,
    },
  ],
  '数字人不存在或已删除',
)

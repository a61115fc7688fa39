import { watch } from 'vue'
import { llmApi } from '@/core/api/llm'
import { NO_VALUE } from '@/core/lib/money'
import type { DistillResult, LlmModule, LocalTrainResult } from '@/core/records/llm'
import { useBusy } from '@/core/use/busy'
import { useOnce } from '@/core/use/once'
import type { Said } from '@/core/use/voice'

export const fedText = ({ created, fromUserData, fromTemplate, simulated, tokens }: DistillResult): string =>
  `已投喂 ${created} 条（真实用户场景 ${fromUserData} / 平台模板 ${fromTemplate}）` +
  (simulated ? '，当前为模拟模式，未消耗 token' : `，消耗 ${tokens} token`)

export const trainedText = (moduleName: string, result: LocalTrainResult): string =>
  `${moduleName}本地小模型 ${result.prevVersion || NO_VALUE} → ${result.version} 已上线，` +
  `留一误差 ${result.looMae}（拟合 ${result.mae}），耗时 ${result.trainCostMs}ms`

/** By what they do to which model. A card that was opened since knows of them, too: feeding costs tokens. */
const running = new Map<string, ReturnType<typeof useBusy>>()

interface Command<Reply> {
  request: object
  send: () => Promise<Reply>
  failed: string
  said: Said<Reply>
}

/** Feeds or trains a model once, though the answer may be lost: its `figure` says whether it is done. */
export function useModelCommand(
  module: LlmModule,
  figure: 'sampleCount' | 'version',
  reload: () => Promise<unknown>,
) {
  const about = `${figure} of model ${module}`
  const { busy, busyWhile } = running.get(about) ?? useBusy()
  running.set(about, { busy, busyWhile })
  if (busy.value) watch(busy, reload, { once: true })
  const { create, unsure } = useOnce(() => about)

  const run = <Reply>({ request, ...command }: Command<Reply>) =>
    busyWhile(async () => {
      let shown: Promise<unknown> | undefined
      await create({
        ...command,
        request: { about, ...request },
        // Not what the card shows: somebody else may have fed the model since.
        alike: async () => (await llmApi.models()).filter((model) => model.module === module),
        isIn: ([now], [before]) => now?.[figure] !== before?.[figure],
        reload: () => (shown = reload()),
      })
      await shown
    })

  return { busy, unsure, run }
}

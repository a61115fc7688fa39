import { watch } from 'vue'
import { llmApi } from '@/core/api/llm'
import { NO_VALUE } from '@/core/lib/money'
import type { DistillResult, LlmModule, LocalTrainResult } from '@/core/records/llm'
import { useBusy } from '@/core/use/busy'
import { useOnce } from '@/core/use/once'
import type { SuccessMessage } from '@/core/use/feedback'

export const fedText = ({ created, fromUserData, fromTemplate, simulated, tokens }: DistillResult): string =>
  `已投喂 ${created} 条（真实用户场景 ${fromUserData} / 平台模板 ${fromTemplate}）` +
  (simulated ? '，当前为模拟模式，未消耗 token' : `，消耗 ${tokens} token`)

export const trainedText = (moduleName: string, result: LocalTrainResult): string =>
  `${moduleName}本地小模型 ${result.prevVersion || NO_VALUE} → ${result.version} 已上线，` +
  `留一误差 ${result.looMae}（拟合 ${result.mae}），耗时 ${result.trainCostMs}ms`

/** Running commands by figure and model. Shared, so that a reopened card can't start them again: they cost tokens. */
const running = new Map<string, ReturnType<typeof useBusy>>()

interface Command<Reply> {
  request: object
  send: () => Promise<Reply>
  failed: string
  successMessage: SuccessMessage<Reply>
}

/** Feeds or trains a model only once. After a lost response, a change of its `figure` shows that it was done. */
export function useModelCommand(
  module: LlmModule,
  figure: 'sampleCount' | 'version',
  reload: () => Promise<unknown>,
) {
  const about = `${figure} of model ${module}`
  const { busy, busyWhile } = running.get(about) ?? useBusy()
  running.set(about, { busy, busyWhile })
  // The command was started from a card that is closed now. This card shows its result.
  if (busy.value) watch(busy, reload, { once: true })
  const { create, isResultUnknown } = useOnce(() => about)

  const run = <Reply>({ request, ...command }: Command<Reply>) =>
    busyWhile(async () => {
      let reloading: Promise<unknown> | undefined
      await create({
        ...command,
        request: { about, ...request },
        // Read from the service, because a colleague may have fed the model since the card was loaded.
        findSimilar: async () => (await llmApi.models()).filter((model) => model.module === module),
        findAdded: ([now], [before]) => now?.[figure] !== before?.[figure],
        reload: () => {
          reloading = reload()
        },
      })
      await reloading
    })

  return { busy, isResultUnknown, run }
}

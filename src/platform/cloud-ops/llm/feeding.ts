import { llmApi } from '@/core/api/llm'
import { NO_VALUE } from '@/core/lib/money'
import type { DistillResult, LocalModel, LocalTrainResult } from '@/core/records/llm'

export const fedText = ({ created, fromUserData, fromTemplate, simulated, tokens }: DistillResult): string =>
  `已投喂 ${created} 条（真实用户场景 ${fromUserData} / 平台模板 ${fromTemplate}）` +
  (simulated ? '，当前为模拟模式，未消耗 token' : `，消耗 ${tokens} token`)

export const trainedText = (moduleName: string, result: LocalTrainResult): string =>
  `${moduleName}本地小模型 ${result.prevVersion || NO_VALUE} → ${result.version} 已上线，` +
  `留一误差 ${result.looMae}（拟合 ${result.mae}），耗时 ${result.trainCostMs}ms`

/** For a command without an answer: whether the model has changed in one of its figures since. */
export async function hasChanged(model: LocalModel, figure: 'version' | 'sampleCount'): Promise<boolean> {
  const now = (await llmApi.models()).find(({ module }) => module === model.module)
  return !!now && now[figure] !== model[figure]
}

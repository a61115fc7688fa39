/*
 * Serves the visitors' chat and the management of the personas that present it. A question goes to
 * answerTo, then the reply is logged and counted as model use before it is returned. Chat and the
 * current persona are open to guests, while the log and all changes to personas need the right
 * ec:ai:manage.
 */
import { randomUUID } from 'node:crypto'
import { AVATAR_TYPES, type AiChatReply, type AiPersonaWrite } from '../../../src/core/records/ec/assistant'
import { recordModelUse, tokensOf } from '../../cloud/tokenLedger'
import { allow, guests, type Area } from '../../core/access'
import type { Call } from '../../core/call'
import { saveFile } from '../../core/files'
import { flag, oneOf, optional, withMessage, text, type Fields, type Reader } from '../../core/input'
import { asAdded, changeIn, listOf, recordFrom, pageOf, removeFrom } from '../../core/lists'
import { refuse } from '../../core/refusal'
import { answerTo } from './answers'
import { chatLog, logLine } from './chatLog'
import { personas } from './personaBook'

const MAX_QUESTION_LENGTH = 2000

function chat(call: Call): AiChatReply {
  const { message, sessionId } = call.read({
    message: withMessage(`请输入问题，最多 ${MAX_QUESTION_LENGTH} 字`, text(MAX_QUESTION_LENGTH)),
    sessionId: optional(text(60)),
  })
  // The call itself is passed as the user, so its caller and rights decide which orders an answer
  // may show.
  const reply = answerTo(call, message)
  const { answer, hitKnowledge, card, suggestions } = reply
  // The whole reply is logged, including intent and knowledgeId, which the client doesn't get. The
  // hit counts of knowledge entries come from these lines.
  chatLog(call).add({ ...logLine(message, reply), createTime: call.scope.time() })
  recordModelUse(call, {
    module: 'ASSISTANT',
    scene: '游客问答',
    engine: 'LOCAL',
    tokens: tokensOf(message, answer),
  })
  // A first message without a session id gets a new one. The id doesn't reach answerTo, so each
  // question is answered without regard to earlier ones.
  return { sessionId: sessionId ?? randomUUID(), answer, hitKnowledge, card, suggestions }
}

const personaFields = {
  personaName: withMessage('请填写数字人名称，最多 60 字', text(60)),
  avatarType: oneOf(AVATAR_TYPES) as Reader<AiPersonaWrite['avatarType']>,
  welcomeText: withMessage('欢迎语最多 500 字', optional(text(500), '')),
  voiceDesc: withMessage('音色描述最多 100 字', optional(text(100), '')),
  tags: withMessage('能力标签最多 200 字', optional(text(200), '')),
}
/**
 * Only a change can set the status; an upload doesn't read it and starts enabled.
 */
const persona: Fields<AiPersonaWrite> = { ...personaFields, status: flag }

/** Saves a file of the form. Undefined if it is missing: each type of persona has other files. */
async function fileOf(call: Call, field: string, kind: 'picture' | 'video'): Promise<string | undefined> {
  // A text value under this name counts as missing too.
  const isThere = call.form.get(field) instanceof File
  return isThere ? (await saveFile(call, [kind], { field, maxMb: 100 })).url : undefined
}

async function uploadPersona(call: Call): Promise<void> {
  // Read before the files, so that refused fields leave no saved files behind.
  const fields = call.read(personaFields)
  const files = {
    imageUrl: await fileOf(call, 'image', 'picture'),
    videoUrl: await fileOf(call, 'video', 'video'),
    videoCoverUrl: await fileOf(call, 'cover', 'picture'),
  }
  personas(call).add({ ...fields, ...files, status: 1, isDefault: false })
}

function makeDefault(call: Call) {
  const chosen = recordFrom(personas, call)
  // A disabled default would leave visitors without this persona, since current also asks for
  // status 1.
  if (!chosen.status) refuse('该数字人已停用，请先启用')
  // One pass sets the flag on the chosen persona and clears it on all others, so there is never a
  // second default.
  for (const one of personas(call).all()) one.isDefault = one === chosen
  return { tip: `已设为默认，游客端现在由「${chosen.personaName}」讲解` }
}

/** Null when the default persona is disabled: visitors then see the built-in guide. */
const current = ({ scope }: Call) =>
  personas(scope).where(({ isDefault, status }) => isDefault && status === 1)[0] ?? null

export const assistantArea: Area = {
  'POST /api/v1/ec/ai/chat': guests(chat),
  'GET /api/v1/ec/ai/persona/current': guests(current),
  ...allow('ec:ai:manage', {
    'GET /api/v1/ec/ai/logs': pageOf(chatLog),
    'GET /api/v1/ec/ai/persona/list': listOf(personas, { order: asAdded }),
    'POST /api/v1/ec/ai/persona/upload': uploadPersona,
    'PUT /api/v1/ec/ai/persona/{id}': changeIn(personas, persona),
    'PUT /api/v1/ec/ai/persona/{id}/default': makeDefault,
    'DELETE /api/v1/ec/ai/persona/{id}': removeFrom(personas),
  }),
}

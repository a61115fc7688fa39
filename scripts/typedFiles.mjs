// The whole client as one program for the linter's questions about types. Left to itself, it would make a new one
// for every component, whose script differs from the file.
import ts from 'typescript'
import { parser as tsParser } from 'typescript-eslint'
import { parseForESLint } from 'vue-eslint-parser'

/** A component's script as the linter will read it. */
function scriptOf(component) {
  let script = ''
  const parser = {
    parseForESLint(code, options) {
      if (code.length > script.length) script = code
      return tsParser.parseForESLint(code, options)
    },
  }
  const elements = component.match(/^<script[^]*?^<\/script>/gm) ?? []
  parseForESLint(elements.join('\n'), { filePath: 'a.vue', parser, sourceType: 'module' })
  return script
}

export function wholeProgram() {
  const { config } = ts.readConfigFile('tsconfig.json', ts.sys.readFile)
  const vue = { extension: '.vue', isMixedContent: true, scriptKind: ts.ScriptKind.Deferred }
  const { fileNames, options } = ts.parseJsonConfigFileContent(
    config,
    ts.sys,
    process.cwd(),
    {},
    undefined,
    undefined,
    [vue],
  )
  const host = ts.createCompilerHost({ ...options, allowNonTsExtensions: true }, true)
  const { getSourceFile } = host
  host.getSourceFile = (name, target, ...rest) =>
    name.endsWith('.vue')
      ? ts.createSourceFile(name, scriptOf(ts.sys.readFile(name)), target, true, ts.ScriptKind.TS)
      : getSourceFile(name, target, ...rest)
  return ts.createProgram(fileNames, { ...options, allowNonTsExtensions: true }, host)
}

const program = wholeProgram()
/** Expressions of a template are parsed one by one, without types. */
export const parser = {
  parseForESLint: (code, options) =>
    tsParser.parseForESLint(code, {
      ...options,
      programs: program.getSourceFile(options.filePath)?.text === code ? [program] : undefined,
    }),
}

import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { tryReadJson } from '../files/json-file.ts'

export const VULKAN_ANSWER_FILE = 'vulkan.json'

/** What the making process last found out about the graphics card; `undefined` when it never has. */
export async function readVulkanAnswer(file: string): Promise<boolean | undefined> {
  const { vulkan, checkedWith } = fieldsOf(await tryReadJson(file))
  return typeof vulkan === 'boolean' && typeof checkedWith === 'string' ? vulkan : undefined
}

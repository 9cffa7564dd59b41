/*
 * Checks, with real files in a scratch folder, that copyPostFolder gives the copied files the
 * modification times of their originals.
 */
import { mkdirSync, statSync, utimesSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { inScratchFolder } from '../files/work-folders.ts'
import { copyPostFolder } from './post-folders.ts'

test('in a copied Post, the paid voice is still newer than the free one of its draft', () =>
  inScratchFolder('vellora-copy-', async folder => {
    const [post, copy] = [join(folder, 'post'), join(folder, 'copy')]
    mkdirSync(post)
    // Both times lie far in the past, so a copy stamped with the current time would fail.
    const madeAt = { 'voice.mp3': 2000, 'voice.wav': 1000 }
    for (const [name, seconds] of Object.entries(madeAt)) {
      writeFileSync(join(post, name), name)
      utimesSync(join(post, name), seconds, seconds)
    }
    await copyPostFolder(post, copy)
    for (const [name, seconds] of Object.entries(madeAt)) {
      // utimesSync takes seconds and mtimeMs gives milliseconds: 2000 becomes 2000000.
      expect(statSync(join(copy, name)).mtimeMs).toBe(seconds * 1000)
    }
  }))

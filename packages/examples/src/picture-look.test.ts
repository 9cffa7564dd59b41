import { pictureLookPoints } from '@vellora/records/checks/picture-look.ts'
import { parsePictureChecksStep } from '@vellora/records/checks/steps/picture-checks-step.ts'
import { expect, test } from 'vitest'
import { fillPictureLook, type PictureLookInput, pictureBrief } from './picture-look.ts'
import { storyRecipe } from './story/story-recipe.ts'
import { swipePicturesRecipe } from './swipe-pictures/swipe-pictures-recipe.ts'

const about = { name: 'Soup {x}', goal: ' Make {soups} easy ' }

const post: PictureLookInput = {
  count: 3,
  files: [{ path: 'sheet.jpg', shows: 'the pictures in order' }],
  says: ['What is your soup missing?', '  ', 'Save it'],
  title: 'Soup',
  caption: '',
  hashtags: ['soup', 'dinner'],
  captions: {
    x: { caption: 'Salt late.', hashtags: [] },
    instagram: { caption: 'Save {this}', hashtags: ['soup'] },
  },
  history: '',
}

function filledLook(steps: ReturnType<typeof storyRecipe>['steps'], input: PictureLookInput): string {
  const step = steps.find(({ id }) => id === 'checks')
  const read = step && parsePictureChecksStep(step)
  if (!read?.ok) throw new Error('The Checks step does not read.')
  return fillPictureLook(read.value.prompt, pictureLookPoints(read.value.look, input.count), input)
}

test('a carousel is shown with its words, and braces that a Member typed stay as they are', () => {
  const prompt = filledLook(swipePicturesRecipe({ about }).steps, post)
  for (const part of [
    'This is the Pipeline "Soup {x}". What it is for: Make {soups} easy\n',
    'The Post has 3 pictures, which people swipe through in this order.',
    'sheet.jpg  (the pictures in order)\n',
    'Picture 2: (no words)\nPicture 3: Save it\n',
    'Caption: (none)\nHashtags: #soup #dinner\n',
    'Instagram: Save {this} #soup\nX: Salt late.\n',
    '\nO3: ',
  ]) {
    expect(prompt).toContain(part)
  }
})

test('a single picture has no order, and its one caption goes everywhere', () => {
  const { captions: _, ...single } = { ...post, count: 1, says: ['Rest'], hashtags: [] }
  const prompt = filledLook(swipePicturesRecipe().steps, single)
  expect(prompt).toContain('The Post has 1 picture.')
  expect(prompt).toContain(
    'Hashtags: (none)\nCaptions for each platform:\n(none: the caption above goes everywhere)',
  )
  expect(prompt).not.toContain('\nO1: ')
})

test('only a video Story is held to how its words come in', () => {
  expect(filledLook(storyRecipe({ about, kind: 'video' }).steps, post)).toContain('\nV1: ')
  expect(filledLook(storyRecipe({ about }).steps, post)).not.toContain('\nV1: ')
})

test.each([
  [undefined, 'Nobody has said yet what this Pipeline is for: judge the pictures '],
  [{ name: ' ', goal: '' }, 'Nobody has said yet what this Pipeline is for: judge the pictures '],
  [{ name: 'Soup', goal: ' ' }, 'This is the Pipeline "Soup". Nobody has said what it is for yet: '],
  [{ name: '', goal: 'Soup' }, 'What it is for: Soup'],
])('%o is told as it stands', (pipeline, start) => {
  expect(pictureBrief(pipeline).startsWith(start)).toBe(true)
})

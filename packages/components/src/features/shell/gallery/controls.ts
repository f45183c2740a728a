import type {ComponentType} from 'react'
import {ButtonExamples} from '@/ui/gallery/ButtonExamples'
import {CardExamples} from '@/ui/gallery/CardExamples'
import {EmojiExamples} from '@/ui/gallery/EmojiExamples'
import {FlowExamples} from '@/ui/gallery/FlowExamples'
import {InputExamples} from '@/ui/gallery/InputExamples'
import {LayoutExamples} from '@/ui/gallery/LayoutExamples'
import {ListItemExamples} from '@/ui/gallery/ListItemExamples'
import {LocationExamples} from '@/ui/gallery/LocationExamples'
import {MenuExamples} from '@/ui/gallery/MenuExamples'
import {OverlayExamples} from '@/ui/gallery/OverlayExamples'
import {PeopleExamples} from '@/ui/gallery/PeopleExamples'
import {ReorderExamples} from '@/ui/gallery/ReorderExamples'
import {SelectionExamples} from '@/ui/gallery/SelectionExamples'
import {SpeedExamples} from '@/ui/gallery/SpeedExamples'
import {TipExamples} from '@/ui/gallery/TipExamples'

/** Basic UI controls. Unlike stories, they use the running app's store and back end. */
export const controls: Readonly<Record<string, ComponentType>> = {
  buttons: ButtonExamples,
  cards: CardExamples,
  emoji: EmojiExamples,
  flow: FlowExamples,
  inputs: InputExamples,
  layout: LayoutExamples,
  listItems: ListItemExamples,
  location: LocationExamples,
  menu: MenuExamples,
  overlays: OverlayExamples,
  people: PeopleExamples,
  reorder: ReorderExamples,
  selection: SelectionExamples,
  speed: SpeedExamples,
  tips: TipExamples,
}

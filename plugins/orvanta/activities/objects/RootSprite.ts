import { DisplayObject } from '../kit/DisplayObject.ts'
import type { Stage } from '../kit/Stage.ts'
import type { GameObject } from './GameObject.ts'

/** A game object's handle in the scene. Through it, what is placed inside finds out where it is. */
export class RootSprite extends DisplayObject {
  instanceName?: string
  private readonly instance: GameObject

  constructor(stage: Stage, instance: GameObject) {
    super(stage)
    this.instance = instance
  }

  getInstance(): GameObject {
    return this.instance
  }

  getInstanceName(): string | undefined {
    return this.instanceName
  }
}

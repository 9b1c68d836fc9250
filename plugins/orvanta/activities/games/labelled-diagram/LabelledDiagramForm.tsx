/*
 * Edits the labels of a diagram together with the dots on its picture, where dot k goes with row
 * k. Picture and points are read from the blob at each render, and a changed dot goes back as the
 * partial blob that withPoints makes. When the table moves or deletes a row, followRows supplies
 * the matching change of the points, so that each dot stays with its label.
 */
import './labelledDiagramForm.css'
import { useRef } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { ACTIVITY_CONSTANTS } from '../../ACTIVITY_CONSTANTS.ts'
import type { DatasetConfig, RowMove } from '../../builder/forms/DatasetConfig.ts'
import { moveRow } from '../../builder/forms/datasetRows.ts'
import { type FormProps, TemplateForm } from '../../builder/forms/TemplateForm.tsx'
import { usePictureRequest } from '../../builder/forms/usePictureRequest.ts'
import { imageUrlFromObjectId } from '../../document/pictureAddresses.ts'
import { DotEditor } from './DotEditor.tsx'
import { type DiagramPoint, pictureOf, pointsOf, withPoints } from './diagramData.ts'

const { TEXT, ROWS } = ACTIVITY_CONSTANTS.GAMES.LABELLED_DIAGRAM

export default function LabelledDiagramForm(form: FormProps) {
  const { blob, onChange } = form
  const { labeled, theme } = lang.activity.builder.templates
  const requestPicture = usePictureRequest(form)
  const picture = pictureOf(blob)
  const points = pointsOf(blob)
  // Never fewer than ROWS.MAX, so a dot can be set before its label is written; stored points or
  // rows beyond that still get an entry.
  const rowCount = Math.max(points.length, blob.content?.length ?? 0, ROWS.MAX)
  const byRow = Array.from({ length: rowCount }, (_, row) => points[row] ?? null)
  const deleted = useRef<DiagramPoint | null>(null)
  const followRows = (_: unknown, move?: RowMove) => {
    // Without a move the rows keep their order, and the points need no change.
    if (!move) return {}
    const moved = moveRow(byRow, move, deleted.current)
    // A move without a target is a deletion. The point is remembered only after moveRow has run,
    // so that moveRow is given the one from the deletion before, not the one just removed.
    if (move.to === undefined) deleted.current = byRow[move.from!] ?? null
    return withPoints(blob, moved)
  }
  return (
    <TemplateForm {...form} getConfig={getConfig} followRows={followRows} leastRows={points.length}>
      <div className="ov-diagram-form">
        {picture && (
          <>
            <DotEditor
              address={imageUrlFromObjectId(picture)}
              points={byRow}
              onChange={(changed) => onChange(withPoints(blob, changed))}
            />
            <p className="help-block">{labeled.hint}</p>
          </>
        )}
        <Button
          icon="p-icon-photo"
          text={picture ? labeled.changePicture : theme.choosePicture}
          action={() => requestPicture('IMAGE', 'labeledImage.image')}
        />
      </div>
    </TemplateForm>
  )
}

function getConfig(): DatasetConfig {
  // One column is enough, since the dots are stored beside the table and not in it.
  const title = lang.activity.builder.templates.labeled.labelColHeader
  return { columns: [{ title, type: 'textAndImage', characterLimit: TEXT.CHARACTER_LIMIT.MAX }] }
}

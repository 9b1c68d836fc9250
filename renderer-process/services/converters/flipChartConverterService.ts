import { entities } from '../BuilderService.ts'

/** Makes a lesson of a flipchart or a notebook file. The program that does it is run by main. */
export const flipChartConverterService = {
  convert: (filePath: string, outputPath: string) => entities.convertFlipChart(filePath, outputPath),
}

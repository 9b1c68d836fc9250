/** The addresses of the pictures that anybody may take as their own. The web application brings the files. */
export const STOCK_AVATARS: readonly string[] =
  'cat dog bird fish rabbit turtle squirrel snail panda bot rocket origami'
    .split(' ')
    .map((name) => `/orvanta/images/avatars/${name}.svg`)

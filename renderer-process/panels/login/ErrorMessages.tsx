/** What is wrong, under the field that it is about. */
export function ErrorMessages({ messages, id }: { messages: string[]; id?: string }) {
  if (!messages.length) return null
  return (
    <div id={id} role="alert">
      {messages.map((message) => (
        <p key={message} className="help-block error active">
          {message}
        </p>
      ))}
    </div>
  )
}

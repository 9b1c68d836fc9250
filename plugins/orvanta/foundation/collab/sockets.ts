import './globalName.ts'

export { default as SockJS } from 'sockjs-client'

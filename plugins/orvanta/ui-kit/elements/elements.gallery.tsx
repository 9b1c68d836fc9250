/*
 * Gallery samples of a timer, a switch, a search field and the locale wrapper. Only the switch
 * sample keeps state, which its first switch reports to and is drawn from; the other samples pass
 * fixed props, and handlers made by `log` where an event is to be seen.
 */
import { useState } from 'react'
import type { Gallery } from '../gallery/gallery.ts'
import { CountdownTimer } from './CountdownTimer.tsx'
import { PageLocale } from './PageLocale.tsx'
import { SearchInput } from './SearchInput.tsx'
import { ToggleSwitch } from './ToggleSwitch.tsx'

const gallery: Gallery = {
  CountdownTimer: ({ log }) => (
    <>
      <CountdownTimer remainingTime={3} icon="p-icon-clock-o" onTimeout={log('onTimeout')} />
      <CountdownTimer remainingTime={3723} icon="p-icon-clock-o" paused />
    </>
  ),
  ToggleSwitch: function ToggleSwitchSample({ log }) {
    const [isOn, setOn] = useState(false)
    const handleChange = (change: Record<string, boolean>) => {
      log('onChange')(change)
      // The change is a record keyed by the switch's `name`, so the key read here has to match
      // `showFeedback` below. If they differed, `!!` would turn the missing value into false and
      // the switch would never go on.
      setOn(!!change.showFeedback)
    }
    return (
      <>
        <ToggleSwitch
          name="showFeedback"
          ariaLabel="Show feedback"
          checked={isOn}
          onChange={handleChange}
          onFocus={log('onFocus')}
          onBlur={log('onBlur')}
        />
        <ToggleSwitch name="icons" ariaLabel="With icons" icons checked />
        <ToggleSwitch name="off" ariaLabel="Disabled" disabled />
        <ToggleSwitch name="on" ariaLabel="Disabled and on" disabled checked />
      </>
    )
  },
  SearchInput: ({ log }) => (
    <>
      <SearchInput
        id="search-lessons"
        label="Search lessons"
        placeholder="Search in My Drive"
        onChange={log('onChange')}
        onSubmit={log('onSubmit')}
        clearAction={log('clearAction')}
      />
      <SearchInput
        id="search-all"
        label="Search"
        hideLabel
        alwaysSubmittable
        placeholder=""
        onSubmit={log('onSubmit')}
      />
    </>
  ),
  PageLocale: () => <PageLocale>Follows the page’s language</PageLocale>,
}

export default gallery

CREATE INDEX known_browser_by_name ON known_browser (browser, seen_at);

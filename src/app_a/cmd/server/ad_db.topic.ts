export const recordWatchAdData = 'app_a/cmd/server/ad_db.recordWatchAdData';

export const recordGuide = 'app_a/cmd/server/record_db_utils.recordGuide';

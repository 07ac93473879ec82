export const recordGuide = 'app_a/cmd/server/record_guide.recordGuide';
export const readGuide = 'app_a/cmd/server/record_guide.readGuide';

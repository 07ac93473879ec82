import './screen_event.minigame';

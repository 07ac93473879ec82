import './globals.minigame';
import './loader';

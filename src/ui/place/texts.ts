import { messages, texts } from '../../base/translations.ts';

export default texts({
  current: ['My position', 'موقعي', 'Ma position'],
  reset: ['Reset', 'استعادة', 'Rétablir'],
  moveMap: [
    'Move the map until the pin stands on the shop.',
    'حرّك الخريطة حتى يقف الدبوس على المتجر.',
    "Déplacez la carte jusqu'à placer l'épingle sur le magasin.",
  ],
  oldPosition: ['Old position', 'الموقع السابق', 'Ancienne position'],
});

messages({
  VISTCUSTGPSNotWork: [
    'This device does not know where it is now',
    'لا يعرف هذا الجهاز مكانه الآن',
    'Cet appareil ne sait pas où il est',
  ],
  'VISTCUSTGPSNotWork.more': [
    'Go outside or near a window, and try again.',
    'اخرج أو اقترب من نافذة، ثم حاول مرة أخرى.',
    "Sortez ou approchez-vous d'une fenêtre, puis réessayez.",
  ],
});

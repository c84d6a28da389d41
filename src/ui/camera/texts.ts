/*
 * Holds the wording of the camera dialogs, each entry in English, Arabic and French in that order.
 * The view and torch button shared through CameraDialog read noCamera and torch from here, so
 * those two are not the viewfinder's alone.
 */
import { texts } from '../../base/translations.ts';

export default texts({
  title: ['Take a picture', 'التقاط صورة', 'Prendre une photo'],
  take: ['Take picture', 'التقط الصورة', 'Prendre la photo'],
  taken: ['The picture taken', 'الصورة الملتقطة', 'La photo prise'],
  again: ['Again', 'إعادة', 'Refaire'],
  next: ['One more', 'صورة أخرى', 'Une autre'],
  use: ['Use picture', 'استخدم الصورة', 'Utiliser'],
  torch: ['Light', 'الإضاءة', 'Lampe'],
  noCamera: ['The camera cannot be used', 'لا يمكن استخدام الكاميرا', "L'appareil photo est inutilisable"],
  choosePicture: [
    'Allow this app to use it, or choose a picture instead.',
    'اسمح للتطبيق باستخدامها، أو اختر صورة بدلًا من ذلك.',
    "Autorisez l'application à s'en servir, ou choisissez une photo.",
  ],
  choose: ['Choose a picture', 'اختر صورة', 'Choisir une photo'],
});

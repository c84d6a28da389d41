import { texts } from '../../base/translations.ts';

export default texts({
  title: ['Refused by the company', 'مرفوضة من الشركة', "Refusés par l'entreprise"],
  none: ['The company has taken everything', 'استلمت الشركة كل شيء', "L'entreprise a tout accepté"],
  whatNow: [
    'Your work is safe here. Correct it, or ask your company, then send it again.',
    'عملك محفوظ هنا. صحّحه أو اسأل شركتك، ثم أرسله مرة أخرى.',
    'Votre travail est en sécurité ici. Corrigez-le ou demandez à votre entreprise, puis renvoyez-le.',
  ],
  retry: ['Send again', 'إرسال مرة أخرى', 'Renvoyer'],
  otherWork: ['Other work', 'عمل آخر', 'Autre travail'],
  elsewhere: [
    'It is on another device, and can be sent again from there.',
    'إنه على جهاز آخر، ويمكن إرساله مرة أخرى من هناك.',
    'Il est sur un autre appareil, et peut être renvoyé de là.',
  ],
  ofColleague: [
    'A colleague made it on this device.',
    'أنشأه أحد زملائك على هذا الجهاز.',
    "Un collègue l'a créé sur cet appareil.",
  ],
  picture: ['Picture', 'صورة', 'Photo'],
  show: ['Show the picture', 'عرض الصورة', 'Voir la photo'],
  notArrived: ['It did not arrive', 'تعذّر الإرسال', 'Envoi impossible'],
  tooLarge: [
    'The file may be too large for your company.',
    'قد يكون حجم الملف أكبر مما تقبله شركتك.',
    'Le fichier est peut-être trop lourd pour votre entreprise.',
  ],
  noReason: ['No reason was given', 'لم يُذكر السبب', 'Aucun motif donné'],
});

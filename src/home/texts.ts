import { texts } from '../base/texts.ts';

export default texts({
  atCompany: ['At the company', 'في الشركة', 'Dans la société'],
  onTheRoad: ['On the road', 'على الطريق', 'En route'],
  atCustomer: ['At a customer', 'عند عميل', 'Chez un client'],

  allSent: ['Everything is sent', 'تم إرسال كل شيء', 'Tout est envoyé'],
  waiting: ['Waiting to be sent: {0}', 'بانتظار الإرسال: {0}', 'À envoyer : {0}'],
  allEntries: ['More', 'المزيد', 'Plus'],
});

import { texts } from '../../base/texts.ts';

export default texts({
  needsApproval: [
    'Only your supervisor can allow this. Call him before you go on.',
    'لا يمكن السماح بذلك إلا من مشرفك. اتصل به قبل المتابعة.',
    'Seul votre superviseur peut le permettre. Appelez-le avant de continuer.',
  ],
});

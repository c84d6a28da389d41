/** What all screens with a map say. */
import { messages } from '../../../base/translations.ts';

// Registers the words for a map that does not load and for directions that are not found, the
// latter with a second text under ".more" that explains.
messages({
  googleMapNotLoaded: [
    'The map could not be loaded',
    'تعذّر تحميل الخريطة',
    "La carte n'a pas pu être chargée",
  ],
  directionFailed: ['No directions were found', 'تعذّر إيجاد طريق', "Aucun itinéraire n'a été trouvé"],
  'directionFailed.more': [
    'Directions need a network. The map works without one.',
    'تحتاج الاتجاهات إلى شبكة، أما الخريطة فتعمل بدونها.',
    'Les itinéraires demandent un réseau. La carte fonctionne sans.',
  ],
});

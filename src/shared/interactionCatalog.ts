/** A creator's custom like: its emoji, colour, button label and notification text. */
export interface CreatorInteractionTheme {
  label: string;
  iconEmoji: string;
  accentColor: string;
  actionLabel: string;
  /** Contains "{actor}" and "{target}" once each. */
  notificationTemplate: string;
}

/** Id, label, emoji, accent colour, button label and verb phrase, as in "Ada [scored] your post." Pickers list them in this order. */
const THEMES = [
  ['football', 'Football', '⚽', '#F4F4F5', 'Score', 'scored'],
  ['basketball', 'Basketball', '🏀', '#F97316', 'Swish', 'swished'],
  ['tennis', 'Tennis', '🎾', '#D9F76A', 'Ace', 'aced'],
  ['cricket', 'Cricket', '🏏', '#84CC16', 'Hit six', 'hit a six for'],
  ['rugby', 'Rugby', '🏉', '#C49A6C', 'Try', 'scored a try on'],
  ['baseball', 'Baseball', '⚾', '#EF4444', 'Home run', 'hit a home run for'],
  ['volleyball', 'Volleyball', '🏐', '#FACC15', 'Spike', 'spiked'],
  ['badminton', 'Badminton', '🏸', '#38BDF8', 'Smash', 'smashed'],
  ['table_tennis', 'Table tennis', '🏓', '#F97316', 'Rally', 'rallied for'],
  ['golf', 'Golf', '⛳', '#16A34A', 'Hole in one', 'sank a hole in one on'],
  ['boxing', 'Boxing', '🥊', '#DC2626', 'Knockout', 'landed a knockout on'],
  ['mma', 'MMA', '🥋', '#E11D48', 'Tap out', 'tapped out to'],
  ['wrestling', 'Wrestling', '🤼', '#D97706', 'Title belt', 'handed the title belt to'],
  ['athletics', 'Athletics', '🏃', '#FB923C', 'Sprint', 'sprinted to'],
  ['swimming', 'Swimming', '🏊', '#0EA5E9', 'Dive in', 'dived into'],
  ['cycling', 'Cycling', '🚴', '#EAB308', 'Sprint', 'won the sprint for'],
  ['formula1', 'Formula 1', '🏎️', '#E10600', 'Overtake', 'overtook'],
  ['motorsport', 'Motorsport', '🏁', '#94A3B8', 'Full throttle', 'went full throttle for'],
  ['skateboarding', 'Skateboarding', '🛹', '#A855F7', 'Kickflip', 'landed a kickflip on'],
  ['surfing', 'Surfing', '🏄', '#06B6D4', 'Ride', 'rode the wave of'],
  ['esports', 'Esports', '🎮', '#7C3AED', 'Clutch', 'clutched a win for'],
  ['gaming', 'Gaming', '🕹️', '#8B5CF6', 'Level up', 'levelled up with'],
  ['chess', 'Chess', '♟️', '#F4F4F5', 'Checkmate', 'called checkmate on'],
  ['fitness', 'Fitness', '💪', '#F43F5E', 'Flex', 'flexed for'],
  ['yoga', 'Yoga', '🧘', '#2DD4BF', 'Balance', 'found balance in'],
  ['dance', 'Dance', '💃', '#EC4899', 'Groove', 'grooved to'],
  ['music', 'Music', '🎵', '#6366F1', 'Vibe', 'vibed to'],
  ['afrobeats', 'Afrobeats', '🪘', '#FBBF24', 'Legwork', 'showed legwork for'],
  ['hiphop', 'Hip-hop', '🎤', '#A3E635', 'Spit bars', 'spat bars on'],
  ['gospel', 'Gospel music', '🙌', '#FBBF24', 'Amen', 'said amen to'],
  ['singing', 'Singing', '🎙️', '#F472B6', 'High note', 'hit a high note for'],
  ['songwriting', 'Songwriting', '✍️', '#C084FC', 'Write', 'wrote a verse for'],
  ['dj', 'DJ', '🎧', '#D946EF', 'Drop the beat', 'dropped the beat on'],
  ['fashion', 'Fashion', '👗', '#DB2777', 'Style', 'styled'],
  ['beauty', 'Beauty', '💅', '#FB7185', 'Glow', 'caught the glow of'],
  ['makeup', 'Makeup', '💄', '#E11D48', 'Glam', 'glammed up for'],
  ['skincare', 'Skincare', '🧴', '#2DD4BF', 'Refresh', 'refreshed'],
  ['hair', 'Hair', '💇', '#C49A6C', 'Twist', 'put a twist on'],
  ['modeling', 'Modeling', '👠', '#EC4899', 'Strut', 'strutted for'],
  ['photography', 'Photography', '📸', '#38BDF8', 'Snap', 'snapped'],
  ['filmmaking', 'Filmmaking', '🎬', '#94A3B8', 'Action', 'called action on'],
  ['acting', 'Acting', '🎭', '#C084FC', 'Applaud', 'applauded'],
  ['comedy', 'Comedy', '😂', '#FACC15', 'Crack up', 'cracked up at'],
  ['art', 'Art', '🖼️', '#E879F9', 'Frame', 'framed'],
  ['drawing', 'Drawing', '✏️', '#FB923C', 'Sketch', 'sketched'],
  ['painting', 'Painting', '🎨', '#F87171', 'Paint', 'painted'],
  ['graphic_design', 'Graphic design', '🖌️', '#818CF8', 'Design', 'designed a crown for'],
  ['animation', 'Animation', '🪄', '#A78BFA', 'Animate', 'animated'],
  ['writing', 'Writing', '📝', '#60A5FA', 'Write', 'wrote a love letter to'],
  ['poetry', 'Poetry', '🪶', '#E879F9', 'Recite', 'recited'],
  ['books', 'Books', '📚', '#D97706', 'Turn the page', 'turned the pages of'],
  ['education', 'Education', '🎓', '#2563EB', 'Learn', 'learned from'],
  ['science', 'Science', '🔬', '#14B8A6', 'Discover', 'discovered'],
  ['technology', 'Technology', '📱', '#3B82F6', 'Upgrade', 'upgraded'],
  ['coding', 'Coding', '👨‍💻', '#10B981', 'Ship it', 'shipped code for'],
  ['ai', 'Artificial intelligence', '🤖', '#8B5CF6', 'Compute', 'computed a win on'],
  ['cybersecurity', 'Cybersecurity', '🛡️', '#16A34A', 'Secure', 'secured'],
  ['space', 'Space', '🚀', '#6366F1', 'Launch', 'launched'],
  ['engineering', 'Engineering', '⚙️', '#64748B', 'Build', 'built on'],
  ['mathematics', 'Mathematics', '🧮', '#0EA5E9', 'Solve', 'solved'],
  ['history', 'History', '🏛️', '#C49A6C', 'Make history', 'made history with'],
  ['business', 'Business', '💼', '#2563EB', 'Seal the deal', 'sealed the deal on'],
  ['entrepreneurship', 'Entrepreneurship', '💡', '#FACC15', 'Build', 'built a dream on'],
  ['finance', 'Finance', '💰', '#16A34A', 'Bank it', 'banked on'],
  ['investing', 'Investing', '📈', '#4ADE80', 'Invest', 'invested in'],
  ['marketing', 'Marketing', '📣', '#F97316', 'Hype', 'hyped'],
  ['sales', 'Sales', '🏷️', '#EF4444', 'Sold', 'was sold on'],
  ['real_estate', 'Real estate', '🏠', '#14B8A6', 'Move in', 'moved into'],
  ['law', 'Law', '⚖️', '#94A3B8', 'Rule', 'ruled in favour of'],
  ['medicine', 'Medicine', '🩺', '#06B6D4', 'Prescribe', 'prescribed more of'],
  ['nursing', 'Nursing', '💉', '#22D3EE', 'Care', 'cared for'],
  ['nutrition', 'Nutrition', '🥗', '#84CC16', 'Nourish', 'felt nourished by'],
  ['cooking', 'Cooking', '🍳', '#F59E0B', "Chef's kiss", "served a chef's kiss to"],
  ['baking', 'Baking', '🧁', '#F472B6', 'Bake', 'baked a treat for'],
  ['food', 'Food', '🍲', '#DC2626', 'Devour', 'devoured'],
  ['travel', 'Travel', '✈️', '#38BDF8', 'Explore', 'explored'],
  ['nature', 'Nature', '🌿', '#22C55E', 'Grow', 'helped it grow'],
  ['wildlife', 'Wildlife', '🦁', '#F59E0B', 'Roar', 'roared for'],
  ['gardening', 'Gardening', '🪴', '#4ADE80', 'Plant', 'planted a seed for'],
  ['pets', 'Pets', '🐾', '#FB923C', 'Cuddle', 'cuddled'],
  ['dogs', 'Dogs', '🐶', '#D97706', 'Fetch', 'fetched'],
  ['cats', 'Cats', '🐱', '#FBBF24', 'Purr', 'purred at'],
  ['cars', 'Cars', '🚗', '#EF4444', 'Drive', 'took a drive with'],
  ['motorcycles', 'Motorcycles', '🏍️', '#F43F5E', 'Ride', 'went for a ride with'],
  ['aviation', 'Aviation', '🛫', '#60A5FA', 'Take off', 'took off with'],
  ['military', 'Military', '🪖', '#64748B', 'Strike', 'struck'],
  ['architecture', 'Architecture', '🏗️', '#94A3B8', 'Design', 'designed a monument to'],
  ['interior_design', 'Interior design', '🛋️', '#C49A6C', 'Style', 'styled a room around'],
  ['diy', 'DIY', '🔨', '#EAB308', 'Nail it', 'nailed'],
  ['crafts', 'Crafts', '🧵', '#FB7185', 'Craft', 'crafted a gift for'],
  ['knitting', 'Knitting', '🧶', '#A78BFA', 'Knit', 'knitted a scarf for'],
  ['parenting', 'Parenting', '🍼', '#38BDF8', 'Hug', 'hugged'],
  ['relationships', 'Relationships', '💞', '#F43F5E', 'Fall in love', 'fell in love with'],
  ['spirituality', 'Spirituality', '🕊️', '#F4F4F5', 'Bless', 'blessed'],
  ['anime', 'Anime', '🌸', '#F472B6', 'Power up', 'powered up'],
  ['movies', 'Movies', '🍿', '#EF4444', 'Thumbs up', 'gave two thumbs up to'],
  ['television', 'TV & television', '📺', '#60A5FA', 'Tune in', 'tuned in to'],
  ['podcasting', 'Podcasting', '📻', '#A855F7', 'Press play', 'pressed play on'],
  ['journalism', 'Journalism', '📰', '#F4F4F5', 'Headline', 'headlined'],
  ['football_tactics', 'Football tactics', '📋', '#34D399', 'Break down', 'broke down'],
] as const;

export const CREATOR_INTERACTION_CATALOG: Readonly<Record<string, CreatorInteractionTheme>> = Object.fromEntries(
  THEMES.map(([id, label, iconEmoji, accentColor, actionLabel, verb]) => [
    id,
    { label, iconEmoji, accentColor, actionLabel, notificationTemplate: `{actor} ${verb} your {target}.` },
  ]),
);

/** The notification text for a like. An unknown theme falls back to "liked". */
export function getCreatorInteractionPhrase(themeId: string, actor: string, target: string): string {
  const template = Object.hasOwn(CREATOR_INTERACTION_CATALOG, themeId)
    ? CREATOR_INTERACTION_CATALOG[themeId]?.notificationTemplate
    : undefined;
  const words: Record<string, string> = { '{actor}': actor, '{target}': target };
  return (template ?? '{actor} liked your {target}.').replace(/\{actor\}|\{target\}/g, (word) => words[word] ?? word);
}

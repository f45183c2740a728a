/** By a name of its own, so that the thousands of glyphs load when the first of them is drawn. */
export {default as MaterialIcon} from '@expo/vector-icons/MaterialCommunityIcons'

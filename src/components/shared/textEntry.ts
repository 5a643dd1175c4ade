/** What a field and the dialog around one have in common. */
export interface TextEntryProps {
  label?: string
  placeholder?: string
  type?: 'text' | 'password' | 'tel'
  inputmode?: 'text' | 'numeric' | 'decimal' | 'tel' | 'email' | 'url' | 'search'
  maxlength?: number
}

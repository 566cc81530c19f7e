/** The names of the form's members that hold a value of this type. */
type Holding<Form, Value> = { [Name in keyof Form]-?: Form[Name] extends Value ? Name : never }[keyof Form];

/** Ties inputs to the members of a form: `<TextField label="Name" {...field('name')} />`. */
export function inputsOf<Form extends object>(form: Form, change: (part: Partial<Form>) => void) {
  const put = (name: keyof Form, value: unknown) => change({ [name]: value } as unknown as Partial<Form>);
  return {
    /** For a `TextField`. */
    field: <Name extends Holding<Form, string>>(name: Name) => ({
      value: form[name] as string,
      onChangeText: (text: string) => put(name, text),
    }),
    /** For a `SwitchRow`. */
    toggle: <Name extends Holding<Form, boolean>>(name: Name) => ({
      value: form[name] as boolean,
      onValueChange: (isOn: boolean) => put(name, isOn),
    }),
    /** For `ChipRow`, `ChipSet` and `Segments`. */
    choice: <Name extends keyof Form>(name: Name) => ({
      value: form[name],
      onChange: (value: Form[Name]) => put(name, value),
    }),
  };
}

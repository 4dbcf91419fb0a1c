type Constructor<T> = abstract new (...args: never[]) => T;

/**
 * Describes a type with constructors: `String` for a text, `[String]` for a list of texts, `{id: String}` for a record.
 */
export type Shape<T> = T extends string
    ? StringConstructor
    : T extends number
      ? NumberConstructor
      : T extends boolean
        ? BooleanConstructor
        : T extends ReadonlyArray<infer Item>
          ? Shape<Item>[] | ArrayConstructor
          : Constructor<T> | {[K in keyof T]: Shape<NonNullable<T[K]>>};

/**
 * Returns the differences between a value and a shape. An empty list counts as a difference, because its items can't be
 * checked. Fields that only the value has are ignored.
 */
export function findFaults(value: unknown, shape: unknown, path = 'answer'): string[] {
    if (typeof shape === 'function') {
        return Object(value) instanceof shape ? [] : [`${path}: ${value} is no ${shape.name}`];
    }
    if (Array.isArray(shape)) {
        const items: unknown[] = Array.isArray(value) && value.length > 0 ? value : [undefined];
        return items.flatMap((item, index) => findFaults(item, shape[0], `${path}[${index}]`));
    }
    return Object(value) === value
        ? Object.entries(Object(shape)).flatMap(([name, part]) =>
              findFaults(Object(value)[name], part, `${path}.${name}`),
          )
        : [`${path}: ${value} is no record`];
}

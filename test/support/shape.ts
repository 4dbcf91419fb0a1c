type Constructor<T> = abstract new (...args: never[]) => T;

/** What makes a value of the type, part by part: `String` a text, `[String]` a list of texts. */
export type Shape<T> = T extends string
    ? StringConstructor
    : T extends number
      ? NumberConstructor
      : T extends boolean
        ? BooleanConstructor
        : T extends ReadonlyArray<infer Item>
          ? Shape<Item>[] | ArrayConstructor
          : Constructor<T> | {[K in keyof T]: Shape<NonNullable<T[K]>>};

/** Where a value differs from a shape. A list must have items to show that they are right. */
export function findFaults(value: unknown, shape: unknown, place = 'answer'): string[] {
    if (typeof shape === 'function') {
        return Object(value) instanceof shape ? [] : [`${place}: ${value} is no ${shape.name}`];
    }
    if (Array.isArray(shape)) {
        const items: unknown[] = Array.isArray(value) && value.length > 0 ? value : [undefined];
        return items.flatMap((item, index) => findFaults(item, shape[0], `${place}[${index}]`));
    }
    return Object(value) === value
        ? Object.entries(Object(shape)).flatMap(([name, part]) =>
              findFaults(Object(value)[name], part, `${place}.${name}`),
          )
        : [`${place}: ${value} is no record`];
}

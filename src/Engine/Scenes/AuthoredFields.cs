/*
 * Copies the authored fields and properties of one object into another of the same type; the
 * declared type of each decides whether its value is taken as it is, copied, or redirected through
 * Copies. Copy looks up the TypeCopier of the type, which runs reflection steps at first and a
 * compiled delegate later. Both forms draw on Of and PropertiesOf and sort values by the same
 * cases, so a change to one must be made in the other. CopyPlain leads back into Copy, so nested
 * plain values are copied in depth.
 */
using System.Collections.Concurrent;
using System.Linq.Expressions;
using System.Reflection;

namespace Zorv.Engine;

/// <summary>
/// The fields of a type that an author sets, and the code that copies them. Compiling it takes as long as some hundred copies, and a
/// screen that opens for the first time brings a dozen types. So the first copies are made field by field, and meanwhile it is compiled.
/// </summary>
internal static class AuthoredFields
{
    private const int SlowCopies = 24;

    /// <summary>
    /// DeclaredOnly, because reflection doesn't report a base's private fields on a derived type;
    /// the walks below go level by level instead.
    /// </summary>
    private const BindingFlags Own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    private static readonly ConcurrentDictionary<Type, TypeCopier> Copiers = [];
    private static readonly MethodInfo Duplicate = typeof(object)
        .GetMethod("MemberwiseClone", BindingFlags.Instance | BindingFlags.NonPublic)!;

    private sealed class TypeCopier(Type type)
    {
        /// <summary>
        /// Lazy, because GetOrAdd may build a copier that loses a race, and that one then costs no
        /// reflection.
        /// </summary>
        private readonly Lazy<Action<object, object, Copies>[]> steps = new(() => [.. Steps(type)]);
        /// <summary>
        /// Volatile, as a background task writes it while other threads may be copying.
        /// </summary>
        private volatile Action<object, object, Copies>? compiled;
        private int count;

        public void Copy(object from, object to, Copies copies)
        {
            if (compiled is Action<object, object, Copies> fast)
            {
                fast(from, to, copies);
                return;
            }
            // Only one caller sees the count reach 24, so a copier compiles once. That caller and
            // those after it take the slow steps until `compiled` is set.
            if (Interlocked.Increment(ref count) == SlowCopies)
                Task.Run(() => compiled = Compile(type));
            foreach (var step in steps.Value)
                step(from, to, copies);
        }
    }

    /// <summary>
    /// The runtime type counts, so a derived object brings its own fields even where a base type is
    /// declared.
    /// </summary>
    public static void Copy(object from, object to, Copies copies) =>
        Copiers.GetOrAdd(from.GetType(), static type => new TypeCopier(type)).Copy(from, to, copies);

    /// <summary>
    /// The attribute must stand on the type itself: a derived class without it isn't plain.
    /// </summary>
    public static bool IsPlain(Type type) => !type.IsSubclassOf(typeof(EngineObject)) && type.IsDefined(typeof(AuthoredAttribute), false);

    public static object CopyPlain(object value, Copies copies)
    {
        // The shallow clone brings over what Of leaves out, such as read-only and unmarked private
        // fields; references among them stay shared with the source. Copy then replaces the
        // authored ones.
        var copy = Duplicate.Invoke(value, null)!;
        Copy(value, copy, copies);
        return copy;
    }

    /// <summary>Base classes first.</summary>
    public static IEnumerable<FieldInfo> Of(Type type)
    {
        // For C : B : Behaviour the walk pushes C, then B, and the stack gives B's fields first.
        // Behaviour's own fields are left out.
        var levels = new Stack<Type>();
        for (var level = type; level != null && level != typeof(Component) && level != typeof(Behaviour)
            && level != typeof(object); level = level.BaseType)
            levels.Push(level);
        // Read-only and delegate fields are skipped even when marked.
        return levels.SelectMany(level => level.GetFields(Own)).Where(field =>
            !field.IsInitOnly && !typeof(Delegate).IsAssignableFrom(field.FieldType)
            && (field.IsPublic || field.IsDefined(typeof(AuthoredAttribute)) || IsOfAuthoredProperty(field)));
    }

    /// <summary>Properties with code of their own.</summary>
    private static IEnumerable<PropertyInfo> PropertiesOf(Type type)
    {
        // Automatic properties are passed over here, as Of already finds their backing fields.
        for (var level = type; level != null && level != typeof(Component) && level != typeof(Behaviour)
            && level != typeof(object); level = level.BaseType)
            foreach (var property in level.GetProperties(Own))
                if (property is { CanRead: true, CanWrite: true } && property.IsDefined(typeof(AuthoredAttribute))
                    && level.GetField($"<{property.Name}>k__BackingField", Own) == null)
                    yield return property;
    }

    /// <summary>An automatic property keeps its value in a field named after it.</summary>
    private static bool IsOfAuthoredProperty(FieldInfo field) =>
        field.Name[0] == '<' && field.DeclaringType!.GetProperty(field.Name[1..field.Name.IndexOf('>')], Own) is PropertyInfo property
        && (property is { GetMethod.IsPublic: true, SetMethod.IsPublic: true } || property.IsDefined(typeof(AuthoredAttribute)));

    /// <summary>The same as `Compile`, one field at a time.</summary>
    private static IEnumerable<Action<object, object, Copies>> Steps(Type type)
    {
        foreach (var field in Of(type))
        {
            var value = Value(field.FieldType);
            yield return (from, to, copies) => field.SetValue(to, value(field.GetValue(from), copies));
        }
        // Properties follow the fields, so a setter's code runs when the fields are already
        // copied.
        foreach (var property in PropertiesOf(type))
        {
            var value = Value(property.PropertyType);
            yield return (from, to, copies) => property.SetValue(to, value(property.GetValue(from), copies));
        }
    }

    /// <summary>
    /// Chooses by declared type, once per field and not per copy. An int[] goes to Copies.Array; an
    /// int[,] matches no case and, like a string, is handed over as the same reference.
    /// </summary>
    private static Func<object?, Copies, object?> Value(Type type)
    {
        if (type.IsArray && type.GetArrayRank() == 1)
            return Call(nameof(Copies.Array), type.GetElementType()!);
        if (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>))
            return Call(nameof(Copies.List), type.GetGenericArguments()[0]);
        if (typeof(EngineObject).IsAssignableFrom(type) || type.IsInterface || type == typeof(object))
            return static (value, copies) => copies.RedirectAny(value);
        return IsPlain(type) ? static (value, copies) => value == null ? null : CopyPlain(value, copies) : static (value, _) => value;

        static Func<object?, Copies, object?> Call(string name, Type element)
        {
            var method = typeof(Copies).GetMethod(name)!.MakeGenericMethod(element);
            return (value, copies) => value == null ? null : method.Invoke(copies, [value]);
        }
    }

    private static Action<object, object, Copies> Compile(Type type)
    {
        var from = Expression.Parameter(typeof(object));
        var to = Expression.Parameter(typeof(object));
        var copies = Expression.Parameter(typeof(Copies));
        // A struct arrives boxed. Unbox points into that box, so the assignment reaches the
        // caller's object; Convert would change a temporary copy.
        Expression Cast(Expression value) => type.IsValueType ? Expression.Unbox(value, type) : Expression.Convert(value, type);
        var steps = Of(type).Select(field => (Expression)Expression.Assign(
            Expression.Field(Cast(to), field), Value(Expression.Field(Cast(from), field), field.FieldType, copies)))
            .Concat(PropertiesOf(type).Select(property => Expression.Assign(
                Expression.Property(Cast(to), property), Value(Expression.Property(Cast(from), property), property.PropertyType, copies))));
        return Expression.Lambda<Action<object, object, Copies>>(Expression.Block([.. steps, Expression.Empty()]), from, to, copies)
            .Compile();
    }

    /// <summary>
    /// Makes the same choice while the code is being built, so the cases must keep the order of the
    /// delegate version. Null isn't held back here but passed on to the Copies methods.
    /// </summary>
    private static Expression Value(Expression value, Type type, Expression copies)
    {
        if (type.IsArray && type.GetArrayRank() == 1)
            return Expression.Call(copies, nameof(Copies.Array), [type.GetElementType()!], value);
        if (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>))
            return Expression.Call(copies, nameof(Copies.List), type.GetGenericArguments(), value);
        if (typeof(EngineObject).IsAssignableFrom(type) || type.IsInterface || type == typeof(object))
            return Expression.Call(copies, nameof(Copies.Redirect), [type], value);
        return IsPlain(type) ? Expression.Call(copies, nameof(Copies.Plain), [type], value) : value;
    }
}

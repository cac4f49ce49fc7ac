namespace Zorv.Core;

public static class TypeExtensions
{
    /// <summary>The class, its base, and so on up to the root of all.</summary>
    public static IEnumerable<Type> BaseTypesAndSelf(this Type type)
    {
        for (var next = type; next != null; next = next.BaseType)
            yield return next;
    }
}

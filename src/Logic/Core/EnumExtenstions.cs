/*
 * Combines flag values of an enum and reads enum values from a comma-separated text.
 */
namespace Zorv.Core;

public static class EnumExtenstions
{
    public static T Add<T>(this T type, T value) where T : struct, Enum
    {
        try
        {
            // Unboxing to int works only for enums based on int; others end in the
            // ArgumentException below. Flags 1 and 4 give 5.
            return (T)(object)((int)(object)type | (int)(object)value);
        }
        catch (Exception error)
        {
            throw new ArgumentException($"Could not append value from enumerated type '{typeof(T).Name}'.", error);
        }
    }

    /// <summary>Names in the exact case; everything else is skipped.</summary>
    public static List<T> CSVToEnums<T>(string csvText) where T : struct, Enum
    {
        var names = Enum.GetNames<T>();
        // Filtering by name first keeps Enum.Parse from throwing and also drops numeric text such
        // as "3". Order and repeats are kept.
        return [.. csvText.Split(',', StringSplitOptions.TrimEntries).Where(names.Contains).Select(Enum.Parse<T>)];
    }
}

namespace Zorv.Core;

/// <summary>Decimal digits only: no sign, no blanks, no tests, and the result wraps.</summary>
public static class ConvertService
{
    public static int FastConvert(string numberString) => unchecked((int)FastConvertToInt64(numberString));

    public static long FastConvertToInt64(string numberString)
    {
        if (string.IsNullOrEmpty(numberString))
            throw new ArgumentNullException(nameof(numberString));
        long value = 0;
        foreach (var c in numberString)
            value = unchecked(value * 10 + c - 48);
        return value;
    }
}

public static class Guard
{
    public static void AgainstNull(object? argument, string argumentName)
    {
        if (argument is null)
            throw new ArgumentNullException(argumentName);
    }
}

/// <summary>Set once at start-up from the chosen connection group.</summary>
public sealed class SharedConfiguration
{
    private Dictionary<string, string>? configTable;

    public static SharedConfiguration Holder { get; } = new();

    /// <summary>Only characters whose production step is the released one are admitted.</summary>
    public bool IsReleaseCharacterOnly { get; private set; }

    public void Load(bool _isReleaseCharacterOnly)
    {
        IsReleaseCharacterOnly = _isReleaseCharacterOnly;
        configTable = [];
    }

    public void SetValue(string key, string value) => Table[key] = value;

    public string GetValue(string key) => Table.GetValueOrDefault(key, "");

    private Dictionary<string, string> Table =>
        configTable ?? throw new InvalidOperationException("The shared configuration is not loaded yet.");
}

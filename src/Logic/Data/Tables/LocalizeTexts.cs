namespace Zorv.Data;

/// <summary>One text in both languages, by the hash of its key.</summary>
public readonly record struct LocalizeInfo(uint Key, string? Kr, string? Jp)
{
    public string GetText(Language language) => (language switch
    {
        Language.Jp => Jp,
        Language.Kr => Kr,
        _ => null,
    }) ?? "";
}

/// <summary>Texts by their key, in the game's language. They are deciphered once, when the tables load.</summary>
public abstract class LocalizeTexts : DataBase
{
    private readonly Dictionary<uint, LocalizeInfo> dic = [];

    protected void Clear() => dic.Clear();

    /// <summary>A later row wins, in its table and over earlier tables.</summary>
    protected void Add<TRow>(ITable<TRow> table) where TRow : struct, ILocalizeTextExcel
    {
        dic.EnsureCapacity(dic.Count + table.Length);
        for (var i = 0; i < table.Length; i++)
        {
            var row = table[i];
            var key = row.Key;
            dic[key] = new LocalizeInfo(key, row.Kr, row.Jp);
        }
    }

    public bool HasData(string? key) => HasData(XXHashService.CalculateHash(key));

    public bool HasData(uint xxHash) => dic.ContainsKey(xxHash);

    /// <summary>A text stands in every language or in none.</summary>
    public bool HasData(string? key, Language language) => HasData(key);

    /// <summary>The key itself when there is no such text.</summary>
    public string GetText(string? key) =>
        dic.TryGetValue(XXHashService.CalculateHash(key), out var info) ? GetText(info, Player.Current.Language) : key ?? "";

    public string GetText(uint xxHash) => dic.TryGetValue(xxHash, out var info) ? GetText(info, Player.Current.Language) : $"{xxHash}";

    private string GetText(LocalizeInfo local, Language language)
    {
        var text = BreakLines(local.GetText(language), language);
        return LocalizeService.Replace(text) ?? "";
    }

    /// <summary>Tables write a line break as "\n", or as a lone backslash.</summary>
    protected virtual string BreakLines(string text, Language language) =>
        text.Contains('\\') ? text.Replace("\\n", "\n").Replace('\\', '\n') : text;

    public static string GetMessageText(Language language, AcademyMessageData data) =>
        (language == Language.Jp ? data.MessageJp : data.MessageKr) ?? "";
}

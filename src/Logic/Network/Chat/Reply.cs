namespace Zorv.Network;

/// <summary>One received line: `:prefix command params :trailing`.</summary>
public sealed record Reply(string? Prefix, string Command, IReadOnlyList<string> Params, string Trailing)
{
    /// <summary>Null for a line that is none.</summary>
    public static Reply? Decode(string line)
    {
        string? prefix = null;
        if (line.StartsWith(':'))
        {
            var blank = line.IndexOf(' ');
            if (blank < 0)
                return null;
            prefix = line[1..blank];
            line = line[(blank + 1)..];
        }
        var trailing = "";
        if (line.IndexOf(" :", StringComparison.Ordinal) is >= 0 and var end)
            (line, trailing) = (line[..end], line[(end + 2)..].Trim());
        var parts = line.Split(' ');
        return parts[0].Length == 0 ? null : new Reply(prefix, parts[0], parts[1..], trailing);
    }

    /// <summary>The sender's nick.</summary>
    public string Nick => Prefix?.Split('!')[0] ?? "";

    /// <summary>0 for a command in words.</summary>
    public int Number => int.TryParse(Command, System.Globalization.NumberStyles.None, System.Globalization.CultureInfo.InvariantCulture,
        out var number) ? number : 0;

    public override string ToString() => $"Prefix: {Prefix}, Command: {Command}, Params: {string.Join(' ', Params)}, Trailing: {Trailing}";
}

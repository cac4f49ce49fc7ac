namespace Zorv.Bench;

/// <summary>What a player waits for between title and battle: the time from each tap to the first whole picture of what it opens.</summary>
internal static class Evening
{
    public static IEnumerable<string> Run()
    {
        var home = Directory.CreateTempSubdirectory("evening").FullName;
        try
        {
            GameStart.Start(home);
            yield return FormattableString.Invariant($"the title at a second start: {GameStart.Start(home)[1]:0.00} s (wanted: 1 s)");
            var lines = GameStart.Play(home, "--headless", "--timed", "--road", Path.Combine(home, "pictures"))
                .Where(static line => line.Contains("(wanted")).ToArray();
            if (lines.Length == 0)
                throw new InvalidOperationException("The evening did not begin.");
            foreach (var line in lines)
                yield return line;
        }
        finally
        {
            Directory.Delete(home, recursive: true);
        }
    }
}

namespace Zorv.ContentBuilder;

/// <summary>
/// What is wrong in content/, as a person wants to read it: file, line, sentence. Files are read side by side, so a fault may lie below
/// others' traces.
/// </summary>
public static class ContentFaults
{
    /// <summary>Empty for an error that isn't about content.</summary>
    public static string[] In(Exception? error) => [.. Find(error).Select(static fault => fault.Message).Distinct()];

    private static IEnumerable<Exception> Find(Exception? error) => error switch
    {
        null => [],
        FormatException => [error],
        AggregateException all => all.InnerExceptions.SelectMany(Find),
        _ => Find(error.InnerException),
    };
}

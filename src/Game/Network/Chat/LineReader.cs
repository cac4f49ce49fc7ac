using System.Text;

namespace Zorv.Network;

/// <summary>Reads lines that somebody else's server sends. One without an end would fill the memory.</summary>
internal sealed class LineReader(Stream stream) : IDisposable
{
    private const int LongestLine = 16 << 10;

    private readonly StreamReader reader = new(stream, Encoding.UTF8);
    private readonly StringBuilder line = new();

    /// <summary>Null at the end.</summary>
    public string? Read()
    {
        line.Clear();
        for (int letter; (letter = reader.Read()) >= 0;)
        {
            if (letter == '\n')
                return line.ToString();
            if (line.Length == LongestLine)
                throw new IOException("The chat sends a line without end.");
            if (letter != '\r')
                line.Append((char)letter);
        }
        return line.Length > 0 ? line.ToString() : null;
    }

    public void Dispose() => reader.Dispose();
}

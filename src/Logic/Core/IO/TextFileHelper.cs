/*
 * Reads and writes whole text files through streams. The overloads without an encoding pass UTF-8
 * to those that take one, and these open the file through Writer or Reader, which fix the mode and
 * the sharing. `using` closes the stream when the method ends, also after an exception.
 */
using System.Text;

namespace Zorv.Core;

public static class TextFileHelper
{
    public static void Save(string fileName, string text) => Save(fileName, text, Encoding.UTF8);

    public static void Save(string fileName, string text, Encoding encoding)
    {
        // FileMode.Create empties an existing file on opening, so the old text is gone even if the
        // write then fails.
        using var writer = Writer(fileName, FileMode.Create, encoding);
        writer.Write(text);
    }

    public static Task SaveAsync(string fileName, string text) => SaveAsync(fileName, text, Encoding.UTF8);

    public static async Task SaveAsync(string fileName, string text, Encoding encoding)
    {
        await using var writer = Writer(fileName, FileMode.Create, encoding);
        await writer.WriteAsync(text);
    }

    public static void Append(string fileName, string text) => Append(fileName, text, Encoding.UTF8);

    /// <summary>
    /// Creates a missing file; a byte order mark is written just when the file starts empty.
    /// </summary>
    public static void Append(string filename, string text, Encoding encoding)
    {
        using var writer = Writer(filename, FileMode.Append, encoding);
        writer.Write(text);
    }

    public static string Load(string fileName) => Load(fileName, Encoding.UTF8);

    public static string Load(string fileName, Encoding encoding)
    {
        using var reader = Reader(fileName, encoding);
        return reader.ReadToEnd();
    }

    public static Task<string> LoadAsync(string fileName) => LoadAsync(fileName, Encoding.UTF8);

    public static async Task<string> LoadAsync(string fileName, Encoding encoding)
    {
        using var reader = Reader(fileName, encoding);
        return await reader.ReadToEndAsync();
    }

    public static string LoadEncryptedDataFile(string fileName, string decryptKey) => StringCipher.Decrypt(Load(fileName), decryptKey);

    private static StreamWriter Writer(string fileName, FileMode mode, Encoding encoding) =>
        new(new FileStream(fileName, mode, FileAccess.Write, FileShare.ReadWrite), encoding);

    /// <summary>
    /// A byte order mark in the file overrides `encoding`. On Windows, FileShare.Read makes opening
    /// fail while another handle is writing.
    /// </summary>
    private static StreamReader Reader(string fileName, Encoding encoding) =>
        new(new FileStream(fileName, FileMode.Open, FileAccess.Read, FileShare.Read), encoding);
}

/*
 * Copies the screen templates, shared parts, styles and captions to the output, and also joins the
 * same files into one string. Both paths list templates through the same helper, so they agree on
 * files and order.
 */
namespace Zorv.ContentBuilder;

/// <summary>The templates of screens and their shared parts, the styles and the captions, as they stand in content/ui.</summary>
public static class ScreenFiles
{
    private static string Folder => Path.Combine(Sources.Content, "ui");

    /// <summary>
    /// Ordinal sorting keeps the order independent of file system and culture; a missing folder
    /// counts as empty.
    /// </summary>
    private static IEnumerable<string> Templates(string folder) =>
        Directory.Exists(Path.Combine(Folder, folder))
        ? Directory.EnumerateFiles(Path.Combine(Folder, folder), "*.ui", SearchOption.AllDirectories).Order(StringComparer.Ordinal) : [];

    /// <summary>
    /// The styles and texts files must exist, or reading them throws.
    /// </summary>
    public static string Source =>
        string.Concat(Templates("screens").Concat(Templates("parts")).Append(Path.Combine(Folder, "styles"))
            .Append(Path.Combine(Folder, "texts")).Select(file => Path.GetFileName(file) + File.ReadAllText(file)));

    public static void Write(Output output)
    {
        // Subfolders survive here: screens/a/b.ui becomes UI/a/b.
        foreach (var file in Templates("screens"))
            output.Text("UI/" + Path.ChangeExtension(Path.GetRelativePath(Path.Combine(Folder, "screens"), file), null).Replace('\\', '/'),
                "ui", File.ReadAllText(file));
        // Parts lose their subfolder: parts/a/b.ui becomes UI/Parts/b.
        foreach (var file in Templates("parts"))
            output.Text("UI/Parts/" + Path.GetFileNameWithoutExtension(file), "ui", File.ReadAllText(file));
        output.Text("UI/Styles", "txt", File.ReadAllText(Path.Combine(Folder, "styles")));
        output.Text("UI/Texts", "txt", File.ReadAllText(Path.Combine(Folder, "texts")));
    }
}

namespace Zorv.LocalServer;

/// <summary>The files in which the accounts lie: with them one could play as any player, so they are the user's alone.</summary>
internal static class AccountFiles
{
    private const UnixFileMode OwnFile = UnixFileMode.UserRead | UnixFileMode.UserWrite;

    private static readonly string[] Parts = ["", "-wal", "-shm"];

    /// <summary>The file is there afterwards, and can be written.</summary>
    public static void Prepare(string path)
    {
        var folder = Path.GetDirectoryName(path)!;
        var options = new FileStreamOptions { Mode = FileMode.OpenOrCreate, Access = FileAccess.ReadWrite, Share = FileShare.ReadWrite };
        if (OperatingSystem.IsWindows())
        {
            Directory.CreateDirectory(folder);
            new FileStream(path, options).Dispose();
            return;
        }
        // One that stands already may hold what belongs to others.
        Directory.CreateDirectory(folder, OwnFile | UnixFileMode.UserExecute);
        options.UnixCreateMode = OwnFile;
        new FileStream(path, options).Dispose();
        foreach (var part in Parts)
            if (File.Exists(path + part))
                File.SetUnixFileMode(path + part, OwnFile);
    }

    /// <summary>Something may still be saved from the damaged file by hand.</summary>
    public static void SetAside(string path)
    {
        foreach (var part in Parts)
            if (File.Exists(path + part))
                File.Move(path + part, $"{path}.damaged{part}", overwrite: true);
    }
}

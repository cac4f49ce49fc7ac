/*
 * Carries download progress, status changes and clearing steps from the patcher to listeners of
 * the messaging system. The download progress messages have setters, so the patcher can refill one
 * instance and post it again. The status and clearing messages take their values once, when they
 * are built.
 */
namespace Zorv.Assets;

public sealed class DownloadProgressMessage : BaseMessage
{
    /// <summary>Of all files together.</summary>
    public long CurrentRecievedBytes { get; set; }
    public long TotalBytes { get; set; }

    /// <summary>Percent of one file; 100 comes once for each.</summary>
    public int SubProgressValue { get; set; }
    /// <summary>
    /// A number of files, unlike TotalBytes, which is the sum of their sizes.
    /// </summary>
    public long TotalCount { get; set; }
}

public sealed class DownloadCatalogProgressMessage : BaseMessage
{
    public long Downloaded { get; set; }
    public long DownloadLength { get; set; }
}

public sealed class PatchStatusChangedMessage(PatchStatus status, string url, string stackTrace) : BaseMessage
{
    public PatchStatusChangedMessage(PatchStatus status) : this(status, "", "")
    {
    }

    public PatchStatus Status { get; } = status;
    public string Url { get; } = url;

    /// <summary>A detail, such as an error's message.</summary>
    public string StackTrace { get; } = stackTrace;
}

public sealed class CacheClearMessage : BaseMessage
{
    public string ProgressMessage { get; set; } = "";
}

public sealed class ClearResourceMessage(int currentCount, int totalCount, FileInfo file) : BaseMessage
{
    public int CurrentCount { get; } = currentCount;
    public int TotalCount { get; } = totalCount;
    /// <summary>
    /// FileInfo gives a null DirectoryName for a root path, which becomes an empty string here.
    /// </summary>
    public string CurrentDirectory { get; } = file.DirectoryName ?? "";
    public string FileFullName { get; } = file.FullName;
}

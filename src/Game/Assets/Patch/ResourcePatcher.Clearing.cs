/*
 * Deletes downloaded files and account data, and checks whether the device has room for a
 * download. The two Clear methods first make the strategies forget their local state, then list
 * the files and return the ClearResources routine, which deletes them over several frames and
 * posts progress. The listing is a snapshot, so files that appear later are left alone.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Assets;

public sealed partial class ResourcePatcher
{
    /// <summary>
    /// Looked for anywhere in the full path, with case respected, so a longer file name that
    /// contains one of these matches too.
    /// </summary>
    private static readonly string[] AccountFiles = ["AgreementStatusSaveData", "LastConnectSaveData", "PopupMessageWatchedOnce"];

    /// <summary>Without a fresh catalog nothing counts as deprecated.</summary>
    public int DeleteDeprecatedBundles() =>
        FileKinds.Where(static kind => kind.HasRemoteCatalog).Sum(PatchLogicHolder.DeleteDeprecatedFiles);

    public IEnumerator ClearAllBundleFiles()
    {
        // This method is no iterator: forgetting and listing happen at the call, while files are
        // deleted only as the returned routine is stepped.
        ForgetLocal();
        return ClearResources([.. EnumerateBundleFiles()]);
    }

    public IEnumerator ClearAccountCache()
    {
        ForgetLocal();
        return ClearResources([.. EnumerateResourceFiles()]);
    }

    private void ForgetLocal()
    {
        // Without this, NeedDecompress would take the skill data for unpacked after its files are
        // gone.
        _decompressCompleteSkillFileInfo = null;
        foreach (var kind in FileKinds)
            kind.ClearLocal();
    }

    public int TotalBundleCount => BundleDirectories.Sum(CountOfFiles);

    public int TotalResourceCount => ResourceDirectories.Sum(CountOfFiles);

    /// <summary>Directly in a folder and one level below.</summary>
    private static int CountOfFiles(string? folder) => !Directory.Exists(folder) ? 0
        : Directory.EnumerateFiles(folder, "*", new EnumerationOptions { RecurseSubdirectories = true, MaxRecursionDepth = 1 }).Count();

    public IEnumerable<FileInfo> EnumerateBundleFiles() => FilesOf(BundleDirectories);

    public IEnumerable<FileInfo> EnumerateResourceFiles() => FilesOf(ResourceDirectories).Concat(EnumerateDeleteTargets());

    /// <summary>
    /// Directory.Exists is false for null, so kinds without a folder drop out here. Only files
    /// directly in each folder are listed.
    /// </summary>
    private static IEnumerable<FileInfo> FilesOf(IEnumerable<string?> folders) =>
        folders.Where(Directory.Exists).SelectMany(static folder => new DirectoryInfo(folder!).EnumerateFiles());

    public static IEnumerable<FileInfo> EnumerateDeleteTargets() =>
        new DirectoryInfo(GameMain.PersistentDataPath).EnumerateFiles().Where(IsDeleteTarget);

    /// <summary>What belongs to accounts rather than to the device.</summary>
    public static bool IsDeleteTarget(FileInfo fileInfo) => fileInfo.Extension == ".save"
        || fileInfo.FullName.EndsWith("SignatureSaveData.json", StringComparison.Ordinal)
        || fileInfo.FullName.EndsWith("_tts.wav", StringComparison.Ordinal)
        || AccountFiles.Any(name => fileInfo.FullName.Contains(name, StringComparison.Ordinal));

    /// <summary>A message and a frame for every hundredth.</summary>
    public static IEnumerator ClearResources(IReadOnlyList<FileInfo> fileInfos)
    {
        // 250 files give a step of 2, so 125 frames. Below 200 files the step is 1, and an empty
        // list posts nothing.
        var step = Math.Max(1, fileInfos.Count / 100);
        for (var count = 1; count <= fileInfos.Count; count++)
        {
            var file = fileInfos[count - 1];
            file.Delete();
            if (count % step == 0)
            {
                // The last file is left to the check below, so its message comes exactly once,
                // whether or not the count is a multiple of the step: with 251 files and a step of
                // 2, number 251 is reported only there.
                if (count != fileInfos.Count)
                    Post(new ClearResourceMessage(count, fileInfos.Count, file));
                yield return null;
            }
            if (count == fileInfos.Count)
                Post(new ClearResourceMessage(count, fileInfos.Count, file));
        }
    }

    /// <summary>Tells the player when the download would not fit.</summary>
    public bool HasEnoughFreeSpace
    {
        // Reading this has an effect: each false answer opens the popup, whose button is given
        // AssetHost.Logout. Read it once for each decision.
        get
        {
            var free = DeviceService.GetStorageMemorySize(MemorySpaceType.FreeSpace, MemoryUnitType.MB);
            var needed = DeviceService.ConvertByteToMegaBytes(TotalBundleDownloadBytes);
            if (free >= needed)
                return true;
            var texts = BuiltIn.ReadText("Localize/InbuildLocalize") is string document
                ? JsonService.Deserialize<LocalizeInbuildResource>(document) : null;
            // Room for what the archives unpack to as well.
            var gigabytes = ((needed - free) / 1024 * 1.5f).ToString("N1", CultureInfo.InvariantCulture);
            // Shows the missing space, not the whole need: 2048 MB short becomes 2 GB, times 1.5
            // gives "3.0".
            UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
                popup.Initialize(Text("popup_title"), Text("popup_storage_check").Replace("{0}", gigabytes), Text("button_ok"),
                    AssetHost.Logout));
            return false;

            // Without the text document or an entry in it, the key itself is shown.
            string Text(string key) => texts?.GetText(key) ?? key;
        }
    }
}

namespace Zorv.Assets;

public static class EditorPatchOption
{
    extension(PatchOption)
    {
        /// <summary>What the switches of a development build say.</summary>
        public static PatchOption CreateEditorOption() =>
            new(GameMain.UseDownloadAssetBundles, GameMain.UseDownloadMediaAssets, GameMain.UseDownloadTableBundles,
            ResourceService.IsClearAccountCache, ResourceService.IsClearCache);
    }
}

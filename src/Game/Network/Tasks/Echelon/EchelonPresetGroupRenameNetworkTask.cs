/*
 * Sends a new label for one preset group and stores the returned group in Account.EchelonInfo.
 */
namespace Zorv.Network;

/// <summary>Names a group of formations.</summary>
public sealed class EchelonPresetGroupRenameNetworkTask : SessionTask<EchelonPresetGroupRenameRequest, EchelonPresetGroupRenameResponse>
{
    public int PresetGroupIndex { get; set; }

    public string PresetGroupLabel { get; set; } = "";

    protected override EchelonPresetGroupRenameRequest BuildRequest() =>
        new() { PresetGroupIndex = PresetGroupIndex, PresetGroupLabel = PresetGroupLabel };

    protected override void Apply(EchelonPresetGroupRenameResponse answer)
    {
        // An answer without a group changes nothing in the account.
        if (answer.PresetGroupDB != null)
            Account.EchelonInfo.ChangePresetGroupDB(answer.PresetGroupDB);
    }

    /// <summary>
    /// Shares its message type with EchelonPresetSaveNetworkTask; false tells listeners that a
    /// group was renamed, not a single preset.
    /// </summary>
    protected override BaseMessage Done(EchelonPresetGroupRenameResponse answer) => new ChangePresetNameMessage(false);
}

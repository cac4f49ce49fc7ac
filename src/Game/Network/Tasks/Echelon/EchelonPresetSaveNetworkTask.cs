namespace Zorv.Network;

/// <summary>Of a formation, or else of a group of them.</summary>
public sealed class ChangePresetNameMessage(bool isPresetName) : BaseMessage
{
    public bool isPresetName { get; } = isPresetName;
}

/// <summary>Saves a formation, or its new name.</summary>
public sealed class EchelonPresetSaveNetworkTask : SessionTask<EchelonPresetSaveRequest, EchelonPresetSaveResponse>
{
    public EchelonPresetDB? echelonPresetDB { get; set; }

    protected override EchelonPresetSaveRequest BuildRequest() => new() { PresetDB = echelonPresetDB };

    protected override void Apply(EchelonPresetSaveResponse answer)
    {
        if (answer.PresetDB != null)
            Account.EchelonInfo.ChangePresetDB(answer.PresetDB);
    }

    protected override BaseMessage Done(EchelonPresetSaveResponse answer) => new ChangePresetNameMessage(true);
}

namespace Zorv.Screens;

/// <summary>The kinds of stories.</summary>
public sealed class UIScenarioMode_ModeSelect : UIBase
{
    public void OpenMain() => new ScenarioVolumeUIOpener(ScenarioModeTypes.Main, ScenarioModeReplayTypes.None).OpenUI();

    public void OpenSub() => new ScenarioVolumeUIOpener(ScenarioModeTypes.Sub, ScenarioModeReplayTypes.None).OpenUI();

    public void OpenMini() => new ScenarioVolumeUIOpener(ScenarioModeTypes.Mini, ScenarioModeReplayTypes.None).OpenUI();

    public void OpenReplay() => UIManager.Instance.OpenPopupForUnderConstruction();
}

/// <summary>The volumes of one kind of story. Those that aren't open yet say what they wait for.</summary>
public class UIScenarioMode_Volume : UIBase
{
    [Bind] public Grid volumes = null!;
    [Bind] public UIScenarioMode_VolumeUnit volumeUnit = null!;
    [Bind] public SceneObject emptyLabel = null!;

    private readonly List<UIScenarioMode_VolumeUnit> units = [];

    public ScenarioModeTypes Type { get; set; } = ScenarioModeTypes.Sub;

    public ScenarioModeReplayTypes ReplayType { get; set; }

    public void SetLastVolumeId(ScenarioModeTypes type, ScenarioModeReplayTypes replayType, long volumeId)
    {
        (Type, ReplayType) = (type, replayType);
        ZorvAccount.Instance.ScenarioHistory.LastSelectedVolumeId = volumeId;
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        long[] ids = [.. DataManager.Get<ScenarioModeData>()?.GetVolumeIds(Type, ReplayType) ?? []];
        (volumes.HidesInactive, volumeUnit.Enabled) = (true, true);
        volumeUnit.SceneObject.SetActive(false);
        emptyLabel.SetActive(ids.Length == 0);
        while (units.Count < ids.Length)
            units.Add(Utility.InstanceWithTemplate(volumeUnit, volumes.Transform));
        for (var i = 0; i < units.Count; i++)
        {
            units[i].SceneObject.SetActive(i < ids.Length);
            if (i < ids.Length)
                units[i].SetData(Type, ReplayType, ids[i]);
        }
        volumes.Reposition();
    }
}

public sealed class UIScenarioMode_MainVolume : UIScenarioMode_Volume
{
    public UIScenarioMode_MainVolume() => Type = ScenarioModeTypes.Main;
}

public sealed class UIScenarioMode_VolumeUnit : Behaviour
{
    [Bind] public Label volumeTitle = null!;
    [Bind] public Label volumeInfo = null!;
    [Bind] public Label volumeProgress = null!;
    [Bind] public SceneObject volumeLock = null!;

    private ScenarioModeTypes type;
    private ScenarioModeReplayTypes replayType;
    private long volumeId;

    public void SetData(ScenarioModeTypes type, ScenarioModeReplayTypes replayType, long volumeId)
    {
        (this.type, this.replayType, this.volumeId) = (type, replayType, volumeId);
        var data = DataManager.Need<ScenarioModeData>();
        volumeTitle.Text = UIService.GetScenarioModeVolumeTitle(type, replayType, volumeId);
        volumeInfo.Text = UIService.GetScenarioModeVolumeInfoText(type, replayType, volumeId);
        ScenarioModeExcel[] episodes = [.. data.GetExcels(type, volumeId, false) ?? []];
        volumeProgress.Text = $"{episodes.Count(static row => ZorvAccount.Instance.ScenarioHistory.Cleared(row.ModeId))}/{episodes.Length}";
        volumeLock.SetActive(!data.IsVolumeOpen(type, volumeId));
    }

    public void OnClickVolume()
    {
        if (volumeLock.ActiveSelf)
            UIManager.Instance.OpenAsync<UIPopup_System>(static popup => popup.InitializeWithKey("ScenarioModeOpenCondition_Later", null));
        else
            new ScenarioChapterUIOpener(type, replayType, volumeId).OpenUI();
    }
}

/*
 * Shows a spoiler warning for an event and runs the caller's action only when the player agrees.
 * OnCreate wires the buttons once; the opener then calls SetData, which keeps the action, fills
 * the texts from the event's row and records the event as shown. Cancel and OK both close the
 * popup, and OK then runs the kept action.
 */
using System.Globalization;

namespace Zorv.Ui;

/// <summary>Warns once that an event tells of what the player may not have read yet.</summary>
public sealed class UIPopup_Spoiler : UIBase
{
    [Bind] public ZorvButton closeButton = null!;
    [Bind] public Label[] titleLabels = [];
    [Bind] public Label[] descriptionLabels = [];
    [Bind(Optional = true)] public ScrollView[] descriptionScrollViews = [];
    [Bind] public ZorvButton[] cancelButtons = [];
    [Bind] public ZorvButton[] okButtons = [];
    [Bind(Optional = true)] public SceneObject? defaultRoot;
    [Bind(Optional = true)] public SceneObject? warningRoot;

    private Action? confirmAction;

    protected override void OnCreate()
    {
        base.OnCreate();
        foreach (var button in cancelButtons)
            button.onClick.Add(() => UIManager.Instance.Close(this));
        foreach (var button in okButtons)
            button.onClick.Add(() =>
            {
                // The popup closes before the action runs, so this Close cannot touch what the
                // action opens. The field is read at the click, so the one handler serves each
                // later SetData.
                UIManager.Instance.Close(this);
                confirmAction?.Invoke();
            });
    }

    public void SetData(long eventContentId, Action? confirmAction)
    {
        this.confirmAction = confirmAction;
        // An event without a row blanks the labels and stops here: nothing is recorded, both roots
        // stay as they were, and OK still runs the action.
        if (!DataManager.Need<EventContentData>().TryGetSpoilerPopupExcel(eventContentId, out var row))
        {
            Write("", "");
            return;
        }
        Write(ScreenLooks.Localize(row.SpoilerPopupTitle), Describe(row));
        var shown = ClientSaveDataRepository.Instance.Get<DisplayedEventContentSpoilerPopup>();
        shown.Add(eventContentId);
        ClientSaveDataRepository.Instance.Save(shown);
        Utility.SetActive(defaultRoot, !row.IsWarningPopUp);
        Utility.SetActive(warningRoot, row.IsWarningPopUp);
    }

    /// <summary>Names the episode that should be read first, when there is one.</summary>
    private static string Describe(EventContentSpoilerPopupExcel row)
    {
        var text = ScreenLooks.Localize(row.SpoilerPopupDescription);
        // Only when the episode is found is the text formatted: {0} is the volume title, {1} the
        // chapter and {2} the episode.
        return row.ConditionScenarioModeId > 0
            && DataManager.Need<ScenarioModeData>().TryGetModeExcel(row.ConditionScenarioModeId, out var episode)
            ? string.Format(CultureInfo.CurrentCulture, text,
                UIService.GetScenarioModeVolumeTitle(episode.ModeType, ScenarioModeReplayTypes.None, episode.VolumeId), episode.ChapterId,
                episode.EpisodeId)
            : text;
    }

    private void Write(string title, string description)
    {
        foreach (var label in titleLabels)
            label.Text = title;
        foreach (var label in descriptionLabels)
            label.Text = description;
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        foreach (var view in descriptionScrollViews)
        {
            view.Panel.UpdateAnchors();
            view.ResetPosition();
        }
    }

    /// <summary>
    /// Writes the labels directly instead of through SetData, so a sample records nothing as shown.
    /// </summary>
    public override void Sample()
    {
        SampleAccount.Fill();
        Utility.SetActive(warningRoot, false);
        var isJapanese = GameSetting.Language == Language.Jp;
        Write(isJapanese ? "物語のご案内" : "이야기 안내", isJapanese ? "このイベントには、メインストーリーの\nつづきに触れる場面があります。" : "이 이벤트에는 메인 스토리의\n뒷이야기가 담긴 장면이 있습니다.");
    }
}

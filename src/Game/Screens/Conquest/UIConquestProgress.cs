/*
 * Shows a progress screen for work on a conquest tile while the request for it is made, with a
 * voice whose length becomes the play time. `ConquestProgress.Watch` picks the screen by event
 * type, fills it and then requests the work; if data is missing or the screen is refused, the work
 * is sent without one. UIConquestProgress loads its voice on opening and plays it from
 * OnProgressStart.
 */
namespace Zorv.Screens;

/// <summary>The progress of conquests that are defended: it names the place, and the voice speaks when the bar begins to move.</summary>
public sealed class UIConquestProgress : UIAcademyScheduleProgress
{
    [Bind] public Label actionLabel = null!, tileNameLabel = null!;

    private SoundClip? voiceClip;

    public override void SetData(ConquestProgressResourceExcel progressResource, string tileName, string localizeParameter, Action? finished)
    {
        base.SetData(progressResource, tileName, localizeParameter, finished);
        actionLabel.Text = ScreenLooks.Localize("UI_CONQUESTTILEINFO_LEVELUP_LOADING_NONESD_TITLE", localizeParameter);
        tileNameLabel.Text = tileName;
    }

    public override void OnOpened(bool isBack)
    {
        UIBaseOnOpened(isBack);
        // Cleared before loading, so that a clip from an earlier opening is not played while the
        // new one is on its way.
        voiceClip = null;
        BeginPhases();
        LoadVoice(clip =>
        {
            voiceClip = clip;
            progressPlayTimeLength = clip.Length;
        });
    }

    public override void OnProgressStart()
    {
        base.OnProgressStart();
        // The clip may still be loading when the bar starts; the bar then runs without a voice.
        if (voiceClip != null)
            SoundManager.Instance.PlayVoice(voiceClip);
    }

    public override void SampleLoading() => UIConquest.SampleTile(ConquestTileType.Base);

    public override void Sample()
    {
        var tile = UIConquest.SampleTile(ConquestTileType.Base);
        if (DataManager.Need<ConquestData>().TryGetConquestProgressResource(tile.ConquestTileExcel.EventId, ConquestProgressType.Manage, out var row))
            SetData(row, ScreenLooks.Localize(tile.ConquestTileExcel.TileNameLocalize), ConquestWords.Manage(tile), null);
        OnSuccess();
    }
}

/// <summary>Work on a base is watched while the server is asked.</summary>
internal static class ConquestProgress
{
    /// <summary>`finished` runs when the work was seen and granted. Without a screen to watch it follows the answer.</summary>
    public static void Watch(ConquestTile tile, ConquestProgressType type, string word, SessionTask work, Action finished)
    {
        var (data, row) = (DataManager.Need<ConquestData>(), tile.ConquestTileExcel);
        if (!data.TryGetConquestProgressResource(row.EventId, type, out var resource) || !data.TryGetConquestEventExcel(row.EventId, out var words))
        {
            Unseen();
            return;
        }
        // The screen is opened by name because its type depends on the event. The cast below holds
        // for both names, as UIConquestProgress derives from UIAcademyScheduleProgress.
        UIManager.Instance.OpenAsync(words.ConquestEventType == ConquestEventType.Event02 ? nameof(UIConquestProgress)
            : nameof(UIAcademyScheduleProgress), screen =>
            {
                ((UIAcademyScheduleProgress)screen).SetData(resource, ScreenLooks.Localize(row.TileNameLocalize), word, finished);
                // Requested after SetData, so the screen already holds `finished` when the answer
                // comes.
                NetworkTaskManager.Request(work);
            }, refused: Unseen);

        // No screen holds `finished` on this path, so it is called here, and only for an answered
        // request.
        void Unseen() => NetworkTaskManager.Send(work, done =>
        {
            if (done.IsAnswered)
                finished();
        });
    }
}

/*
 * Shows the picture and opening day of a coming event, with a button that plays its introductory
 * scenario. SetData must come before loading, since Co_Loading builds the screen from the season
 * and OnClosed drops it again.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>Announces an event that hasn't begun, and tells how it came about.</summary>
public sealed class UIEventPreviewPopup : UIBase
{
    [Bind] public Picture bgTexture = null!;
    [Bind] public Label openLabel = null!;
    [Bind] public ZorvButton beforehandScenarioButton = null!;

    private EventContentSeasonInfo? seasonInfo;

    protected override void OnCreate()
    {
        base.OnCreate();
        beforehandScenarioButton.onClick.Add(OnClickBeforehandScenarioButton);
    }

    public void SetData(EventContentSeasonInfo seasonInfo) => this.seasonInfo = seasonInfo;

    public override IEnumerator Co_Loading()
    {
        // Cleared first, so that a picture from an earlier opening doesn't show while the new one
        // loads.
        bgTexture.Texture = null;
        if (seasonInfo == null)
            yield break;
        var load = new Answer<Texture?>(done => ResourceService.LoadAsync(
            $"{seasonInfo.BeforehandBgImagePath}_{GameSetting.Language}".ToLowerInvariant(), done));
        yield return load;
        bgTexture.Texture = load.Value;
        openLabel.Text = ScreenLooks.Localize("UI_Event_Preview_Open", EventTexts.Day(seasonInfo.OpenTime));
        beforehandScenarioButton.SceneObject.SetActive(seasonInfo.BeforehandScenarioGroupId is { Count: > 0 });
        yield return base.Co_Loading();
    }

    private void OnClickBeforehandScenarioButton()
    {
        // At least one group is required because the callback below reads groups[0]. Groups and id
        // are copied into locals here, as closing the popup sets seasonInfo to null and the
        // callback may run later.
        if (seasonInfo is not { BeforehandScenarioGroupId: { Count: > 0 } groups, EventContentId: var id } || !ScenarioTask.CanPlay)
            return;
        TaskManager.Instance.GetOrAddTask<ScenarioTask>().StartScenarioGroupContinuous([.. groups], () =>
        {
            UIManager.Instance.Close(nameof(UIScenarioNew));
            UIManager.Instance.FadeInOrOut(true);
            // The history is synced under the first group, though all of them were handed over to
            // be played in a row.
            ZorvAccount.Instance.ScenarioHistory.SyncEventGroupHistoryDB(id, groups[0]);
        }, 0, true);
    }

    public override void OnClosed()
    {
        seasonInfo = null;
        base.OnClosed();
    }

    public override void SampleLoading()
    {
        if (SampleEvent.Season(EventContentType.Stage) is EventContentSeasonInfo season)
            SetData(season);
    }
}

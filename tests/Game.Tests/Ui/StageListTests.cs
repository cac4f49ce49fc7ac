/*
 * Checks what the stage list remembers between visits: the difficulty for one account, and the
 * place of the stage fought last. Each test prepares the account and its history, then calls
 * Visit, which opens the list, lets an action work on it, closes it and reports the difficulty.
 * What one visit leaves behind is what the next one is tested on, so the order of the calls
 * matters.
 */
using World = Zorv.Engine.Testing.World;

namespace Zorv.Game.Tests;

[Collection(World.Collection)]
public sealed class StageListTests(SampleWorld sample) : SampleScreenTest(sample)
{
    /// <summary>The last account's hard stages greeted the next one, all of them locked.</summary>
    [Fact]
    public void Another_account_begins_with_the_usual_stages()
    {
        SampleAccount.Fill();
        // Account 7 chooses hard and finds it again on its second visit. Account 8 follows without
        // choosing, so a choice kept for everybody would show up as Hard.
        Assert.Equal(StageDifficulty.Hard, Visit(7, static list => list.HardButton.onClick.Execute()));
        Assert.Equal(StageDifficulty.Hard, Visit(7));
        Assert.Equal(StageDifficulty.Normal, Visit(8));
    }

    [Fact]
    public void Locked_hard_stages_greet_no_player_that_comes_back()
    {
        SampleAccount.Fill();
        // Without any history the hard stages are locked. The button still switches the list
        // during the first visit, but the second has to fall back to Normal.
        ZorvAccount.Instance.CampaignInfo.StageHistoryDBs.Clear();
        Assert.Equal(StageDifficulty.Hard, Visit(9, static list => list.HardButton.onClick.Execute()));
        Assert.Equal(StageDifficulty.Normal, Visit(9));
    }

    /// <summary>After a lost fight, and after one that brought nothing new, the list had begun with the first stage.</summary>
    [Fact]
    public void The_list_begins_with_the_stage_that_was_fought()
    {
        SampleAccount.Fill();
        var campaign = ZorvAccount.Instance.CampaignInfo;
        campaign.StageHistoryDBs.Clear();
        // Three stages are won and 1011104 has no history, which makes it the one that was lost.
        foreach (var stage in new[] { 1011101, 1011102, 1011103 })
            campaign.StageHistoryDBs.Add(new()
            {
                ChapterUniqueId = 101,
                StageUniqueId = stage,
                Star1Flag = true,
                ClearTurnRecord = 1,
                FirstClearRewardReceive = ServerClock.Now,
            });
        // The first visit scrolls to what has opened.
        float PlaceAfter(long fought)
        {
            var place = 0f;
            campaign.SubStageSaveData = new() { StageUniqueId = fought };
            Visit(10, list =>
            {
                World.Frames(5);
                place = list.StageGrid.GetComponentInParent<ScrollView>()!.Transform.LocalPosition.Y;
            });
            return place;
        }
        // This result is thrown away: the visit uses up the scrolling to newly opened stages,
        // which would otherwise blur the comparisons below.
        PlaceAfter(1011101);
        // Both sides visit the list anew. A larger Y than after the first stage means that the
        // list has moved on towards the one fought.
        Assert.True(PlaceAfter(1011104) > PlaceAfter(1011101), "The lost stage isn't in sight.");
        Assert.True(PlaceAfter(1011103) > PlaceAfter(1011101), "The stage that was won again isn't in sight.");
    }

    /// <summary>
    /// The account's id is set before the list opens, since the list picks its difficulty by it.
    /// The action runs once input is accepted, and the difficulty is read from the list after it
    /// was closed.
    /// </summary>
    private StageDifficulty Visit(long account, Action<UIStageSelect>? act = null)
    {
        ZorvAccount.Instance.AccountInfo.AccountServerId = account;
        Manager.OpenAsync<UIStageSelect>();
        Assert.True(World.Until(() => Manager.IsOpened<UIStageSelect>() && UIManager.CanInputLayer.CanInput, 20), string.Join('\n', World.Lines));
        var list = Manager.Get<UIStageSelect>()!;
        act?.Invoke(list);
        Manager.Close<UIStageSelect>();
        World.Frames(5);
        return list.StageDifficulty;
    }
}

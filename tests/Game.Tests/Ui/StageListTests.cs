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
        Assert.Equal(StageDifficulty.Hard, Visit(7, static list => list.HardButton.onClick.Execute()));
        Assert.Equal(StageDifficulty.Hard, Visit(7));
        Assert.Equal(StageDifficulty.Normal, Visit(8));
    }

    [Fact]
    public void Locked_hard_stages_greet_no_player_that_comes_back()
    {
        SampleAccount.Fill();
        ZorvAccount.Instance.CampaignInfo.StageHistoryDBs.Clear();
        Assert.Equal(StageDifficulty.Hard, Visit(9, static list => list.HardButton.onClick.Execute()));
        Assert.Equal(StageDifficulty.Normal, Visit(9));
    }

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

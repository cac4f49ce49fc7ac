/*
 * Follows a draw from the server's answer through the show and the introductions to the results,
 * and checks the banner screen where draws begin. Most draw tests start with Draw, press the back
 * key through SkipToResults and then look at the cards; others open the introduction or banner
 * screen directly to reach one state. Waiting is done by World.Until, which runs until a condition
 * holds or its limit is reached, and State describes the open screens when a wait fails.
 */
using Zorv.Engine.Testing;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Game.Tests.Ui;

/// <summary>From the answer of a draw to its results, with the sample world's students.</summary>
[Collection(World.Collection)]
public sealed class RecruitmentTests : SampleScreenTest
{
    private static readonly long[] All = [10001, 10002, 10003, 10004, 10005, 10006, 10007, 10008, 10009, 10010];

    public RecruitmentTests(SampleWorld sample)
        : base(sample)
    {
        SampleAccount.Fill();
    }

    /// <summary>
    /// As an argument after the awaited condition it is evaluated once the wait is over, so the
    /// message shows the screens, input locks and log lines at the moment of failure.
    /// </summary>
    private string State => $"{string.Join(", ", Manager.OpenUIList.Select(static screen => screen.Name))} "
        + $"{UIManager.CanInputLayer.GetInputLayerString()}\n{string.Join("\n", World.Lines)}";

    private void Draw(List<long> arrived, Dictionary<long, int> again, long last) => UIGachaDirecting.Show(arrived, again, last);

    /// <summary>Presses the back key whenever it can be heard, until the results lie there.</summary>
    private UIGachaResult SkipToResults()
    {
        // At most 300 rounds of 25 frames, so a show that hangs ends in the failed assertion below
        // and not in an endless loop. The result of the wait for input is not used; a round
        // without input simply presses and goes on.
        for (var i = 0; i < 300 && !Manager.IsOpened<UIGachaResult>(); i++)
        {
            World.Until(static () => UIManager.CanInputLayer.CanInput, 10);
            Input.ReportKey(Key.Back);
            World.Frames(25);
        }
        // Being opened is not enough for a tap: the opening animation must have ended and input
        // must be free, or the caller's first touch could be lost.
        Assert.True(World.Until(() => Manager.Get<UIGachaResult>() is { IsAnimationEnd: true } && Manager.IsOpened<UIGachaResult>()
            && UIManager.CanInputLayer.CanInput, 10), State);
        return Manager.Get<UIGachaResult>()!;
    }

    [Theory]
    [InlineData(1)]
    [InlineData(4)]
    [InlineData(10)]
    public void A_draw_of_any_size_ends_in_its_results(int size)
    {
        // For size 4 this draws 10001 to 10004, all new, and names 10004 as the last one.
        Draw([.. All.Take(size)], [], All[size - 1]);
        var results = SkipToResults();
        Assert.Equal(size, results.GetComponentsInChildren<UIGachaItem>().Count);
        Assert.True(World.Until(() => results.Shows("closeButton"), 5), State);
        results.Tap("closeButton");
        Assert.True(World.Until(() => !Manager.IsOpened<UIGachaResult>(), 5), State);
    }

    /// <summary>Only a new one of the highest rarity still stops for a touch.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void One_skip_passes_by_the_whole_draw(bool hasRareOne)
    {
        // The rarity is looked up in the loaded tables, so the test does not depend on which id
        // has it. First throws if none of the ten does.
        var rare = All.First(static id => DataManager.Need<CharacterData>().TryGetCharacterData(id, out var row)
            && row.Rarity == Rarity.SSR);
        // Both cases make ten students: one new and nine copies, or ten copies. The last one is a
        // copy of 10003 each time, so a stop can come only from the rare arrival.
        Draw(hasRareOne ? [rare] : [], new() { [10003] = hasRareOne ? 9 : 10 }, 10003);
        Assert.True(World.Until(() => Manager.Get<UIGachaDirecting>() is { IsAnimationEnd: true } && UIManager.CanInputLayer.CanInput, 5),
            State);
        Manager.Get<UIGachaDirecting>()!.Tap("SkipButton");
        // Either end is accepted here, so that a wrong one is reported by the comparison below and
        // not by a timeout.
        Assert.True(World.Until(() => Manager.IsOpened<UIGachaResult>() || Manager.Get<UIRewardConfirm>()?.Current != null, 20), State);
        // Without a rare arrival null is expected, which holds both when the introduction was not
        // loaded and when it shows nobody.
        Assert.Equal(hasRareOne ? rare : null, Manager.Get<UIRewardConfirm>()?.Current?.Id);
    }

    /// <summary>
    /// The student is paid for, whatever the show lacks. The message of a damaged screen comes first: its one answer leads to the title.
    /// </summary>
    [Theory]
    [InlineData("ui/uigachadirecting", 0)]
    [InlineData("ui/uiskip", 0)]
    [InlineData("ui/uirewardconfirm", 0)]
    [InlineData("ui/parts/recruitguide", 1)]
    public void A_missing_screen_keeps_nobody_from_her_results(string missing, int waysToTitle)
    {
        var logouts = 0;
        AssetHost.Logout = () => logouts++;
        // The wrapper goes around the current source, so all other assets still load. It has to be
        // in place before Draw asks for the first screen.
        AssetLoader.Source = new Lacking(AssetLoader.Source, missing);
        Draw([10001], new() { [10003] = 9 }, 10003);
        SkipToResults();
        // A missing whole screen is passed over without a logout, while the missing part of a
        // screen leads to the title exactly once. SkipToResults has already shown that the results
        // come in either case.
        Assert.Equal(waysToTitle, logouts);
    }

    [Fact]
    public void No_skip_passes_by_whoever_is_new_of_the_highest_rarity()
    {
        // Splits the ids into the two groups by a bool key; an id without a row counts as plain.
        var isRare = All.ToLookup(static id => DataManager.Need<CharacterData>().TryGetCharacterData(id, out var row)
            && row.Rarity == Rarity.SSR);
        var (rare, plain) = (isRare[true].First(), isRare[false].First());
        var confirm = Open<UIRewardConfirm>();
        // Ten cards with the rare student at positions 5 and 9, counted from 0. The second list
        // names her as new.
        confirm.CharacterGachaRewardInit([plain, plain, plain, plain, plain, rare, plain, plain, plain, rare], [rare]);
        // The two goals are reached in turn: first the rare student must be the current one, then
        // the results must open. Each poll checks before it skips, so reaching her ends the first
        // wait before another skip can pass her by.
        foreach (var isThere in new Func<bool>[] { () => confirm.Current?.Id == rare, Manager.IsOpened<UIGachaResult> })
            Assert.True(World.Until(() =>
            {
                if (!isThere())
                    confirm.OnSkipAll();
                return isThere();
            }, 30), State);
    }

    /// <summary>She takes her time, and impatient players tap: below her lie the buttons that draw again, for a price.</summary>
    [Fact]
    public void No_touch_falls_through_an_introduction()
    {
        var rare = All.First(static id => DataManager.Need<CharacterData>().TryGetCharacterData(id, out var row) && row.Rarity == Rarity.SSR);
        var confirm = Open<UIRewardConfirm>();
        confirm.CharacterGachaRewardInit([rare], [rare]);
        Assert.True(World.Until(() => confirm.uiRewardConfirmNewSSR.SceneObject.ActiveInHierarchy, 10), State);
        World.Frames(5);
        // The point lies near the corner, away from her picture. Whatever takes a touch there must
        // belong to the introduction; finding nothing gives null, which fails as well.
        Assert.True(InterfaceInput.Find(new(5, 5))?.Transform.IsChildOf(confirm.Transform), State);
    }

    [Fact]
    public void Whoever_was_drawn_last_is_met_last_and_a_second_copy_is_not_new()
    {
        // Two arrivals, one more copy of 10003 and seven of 10006 make the ten that are awaited
        // next. The last one, 10001, stands first in the list, so the show has to move her.
        Draw([10001, 10003], new() { [10003] = 1, [10006] = 7 }, 10001);
        Assert.True(World.Until(() => Manager.Get<UIGachaDirecting>() is { CharacterIds.Count: 10 }, 5), State);
        var order = Manager.Get<UIGachaDirecting>()!.CharacterIds.ToList();
        Assert.Equal(10001, order[^1]);
        var results = SkipToResults();
        // 10003 lies there twice but counts as new once; with 10001 that makes two new cards.
        Assert.Equal(2, results.GetComponentsInChildren<UIGachaItem>().Count(static card => card.IsNewCard));
        // Eight copies brought something.
        Assert.True(World.Until(() => results.Shows("showRewardButton"), 5), State);
        results.Tap("showRewardButton");
        Assert.True(World.Until(() => Manager.Get<UIRewardPopup>() is { IsAnimationEnd: true, IsPlaying: false }
            && UIManager.CanInputLayer.CanInput, 5), State);
        Assert.True(World.Until(() => results.Shows("closeButton"), 5), State);
        // Beside the rewards as well as on the button.
        World.Tap(new(5, 5));
        Assert.True(World.Until(() => !Manager.IsOpened<UIGachaResult>() && !Manager.IsOpened<UIRewardPopup>()
            && UIManager.CanInputLayer.CanInput, 5), State);
        // The next reward has a way on again.
        Assert.False(Manager.Get<UIRewardPopup>()?.AnotherButton);
    }

    /// <summary>
    /// Passes everything on to the wrapped source except a lookup of one exact address, which finds
    /// nothing. Listing by label is not filtered.
    /// </summary>
    private sealed class Lacking(AssetSource source, string missing) : AssetSource
    {
        public override AssetEntry? Find(string address) => address == missing ? null : source.Find(address);

        public override IEnumerable<AssetEntry> WithLabel(string label) => source.WithLabel(label);

        public override byte[] Read(AssetEntry entry) => source.Read(entry);
    }

    [Theory]
    [InlineData(2, true, 1)]
    [InlineData(2, false, 10)]
    [InlineData(4, false, 1)]
    public void Once_more_brings_as_many_as_before(long banner, bool isOne, int students)
    {
        var screen = Open<UIGacha>(static screen => screen.Sample());
        // Turns the banners to the right until the wanted one is selected, for at most eight
        // steps. The button then depends on the case: the single draw if isOne is set, the ticket
        // draw if the banner has no goods for a single draw, and otherwise the draw of ten.
        for (var tries = 0; tries < 8 && screen.SelectedGachaTab.Id != banner; tries++)
            screen.OnClickRight();
        (isOne ? screen.oneGacha : screen.SelectedGachaTab.OneGachaGoodsId == 0 ? screen.ticketGacha : screen.tenGacha).button.Tap();
        var results = Open<UIGachaResult>(static results => results.Sample());
        results.retryPopup.Initialize();
        // The text asks for that many more students. "10명을 더" does not contain "1명을 더", so the two
        // counts can't be mistaken for each other.
        Assert.Contains($"{students}명을 더", results.retryPopup.messageLabel.Text);
    }

    [Theory]
    [InlineData(3, "무료 · 3일 남음")]
    [InlineData(20_000, "")]
    public void A_free_draw_tells_how_long_it_is_offered_if_that_is_worth_telling(int days, string told)
    {
        var screen = Open<UIGacha>(static screen => screen.Sample());
        // The extra hour keeps three full days left although the clock moves on between this line
        // and the label's own reading. For 20,000 days, more than fifty years, the label stays
        // empty.
        screen.oneGacha.Show(10101, GachaOffer.Free, ClientTimeWatch.Instance.CurrentTime.AddDays(days).AddHours(1));
        Assert.Equal(told, screen.oneGacha.Read("remainLabel"));
    }

    /// <summary>Days from the account's first to the end of a newcomer's time; an invitation that she holds serves a day longer.</summary>
    [Theory]
    [InlineData(true, 15)]
    [InlineData(false, 14)]
    public void A_newcomer_reads_until_when_she_can_come(bool isHeld, int days)
    {
        // Noon three days ago. The expected end takes the date from it but has its own time: a
        // first day on the 10th gives 04:00 on the 24th, or on the 25th with the invitation held.
        var first = ServerClock.Now.Date.AddDays(-3).AddHours(12);
        ZorvAccount.Instance.AccountInfo.AccountDB = new AccountDB { CreateDate = first };
        var screen = Open<UIGacha>(screen => screen.SampleToken(6, isHeld));
        Assert.Equal($"부임한 날～{first.AddDays(days):yyyy/MM/dd} 04:00", screen.periodLabel.Text);
        // Without the invitation the banner can still be read, but its draw button takes no touch.
        Assert.Equal((isHeld, true, false), (screen.newGacha.button.isColliderEnabled, screen.Shows("noticeRatioButton"),
            screen.Shows("noticeSeletablePoolButton")));

        // Moving the first day back by the whole period puts its end at 04:00 three days ago. The
        // refresh must then leave the expired banner for the one with id 1.
        ZorvAccount.Instance.AccountInfo.AccountDB.CreateDate = first.AddDays(-days);
        screen.RefreshUI();
        Assert.Equal(1, screen.SelectedGachaTab.Id);
    }

    [Fact]
    public void Opened_without_a_banner_it_shows_the_first()
    {
        var screen = Open<UIGacha>(static screen => screen.Sample());
        var first = screen.SelectedGachaTab.Id;
        // Moves away from the first banner, so that the last check can't pass just because Init
        // changed nothing.
        screen.OnClickRight();
        screen.Init(0);
        Assert.Equal(first, screen.SelectedGachaTab.Id);
    }
}

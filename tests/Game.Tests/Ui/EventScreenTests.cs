/*
 * Opens event screens and the lobby and checks what the player sees or can do there: guide pages,
 * mission tabs, missing dice, locks, prize boxes, bonus marks and moving pictures. Where a test
 * needs a certain state, it syncs it into ZorvAccount, before the screen opens or ahead of a
 * refresh or tap. What takes time, such as popups and loading, is awaited with World.Until and a
 * limit.
 */
using Zorv.Engine.Testing;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Game.Tests.Ui;

/// <summary>Screens of events, at the lantern fair of the sample world.</summary>
[Collection(World.Collection)]
public sealed class EventScreenTests(SampleWorld sample) : SampleScreenTest(sample)
{
    private static EventContentSeasonInfo Fair(EventContentType type) => SampleEvent.Season(type)!;

    /// <summary>
    /// The action gives the screen its data; GetAsync comes before Open so that the data is there
    /// when the screen appears.
    /// </summary>
    private T Enter<T>(Action<T> before) where T : UIBase
    {
        Manager.GetAsync<T>(screen => before(screen!));
        return Open<T>();
    }

    [Fact]
    public void A_guide_turns_round_at_its_ends_and_is_known_when_it_was_closed()
    {
        var id = Fair(EventContentType.Stage).EventContentId;
        // Starts from the default settings, so that the guide counts as new.
        GameConfig.Instance.LoadDefault();
        Assert.True(UIEventPlayGuide.IsNew(id, EventContentType.Stage));
        var guide = Enter<UIEventPlayGuide>(guide => Assert.True(guide.SetData(id, EventContentType.Stage)));
        Assert.Equal("(1/4)", guide.pageNumberLabel.Text);
        Assert.NotNull(guide.guideImageTexture.Texture);
        Tap(guide.prevPageButton);
        Assert.Equal("(4/4)", guide.pageNumberLabel.Text);
        Tap(guide.nextPageButton);
        Assert.Equal("(1/4)", guide.pageNumberLabel.Text);
        Tap(guide.closeButton);
        Assert.True(World.Until(() => !Manager.IsOpened<UIEventPlayGuide>(), 3));
        Assert.False(UIEventPlayGuide.IsNew(id, EventContentType.Stage));
        // Other games of the same event have guides of their own.
        Assert.True(UIEventPlayGuide.IsNew(id, EventContentType.MiniGameRhythm));
        // IsNew tells whether a guide was closed before, not whether there is one: SetData refuses
        // this game though it still counts as new.
        Assert.False(guide.SetData(id, EventContentType.MiniGameRhythm));
    }

    [Fact]
    public void Missions_are_parted_by_kind_and_the_standing_one_has_its_own_place()
    {
        SampleAccount.Fill();
        var season = Fair(EventContentType.Mission);
        SampleEvent.FillMissions(season.EventContentId);
        var screen = Enter<UIEventMission>(screen => screen.SetData(season));
        var tabs = screen.tab.tabGroupMultiElements;
        Assert.Equal([MissionCategory.All, MissionCategory.Daily, MissionCategory.EventAchievement],
            tabs.Where(static tab => tab.SceneObject.ActiveInHierarchy).Select(static tab => tab.MissionCategory));
        Assert.True(screen.fixedMissionWidget.SceneObject.ActiveSelf);
        Assert.Equal(10, ListOf(season).Count);
        Assert.True(screen.receiveAllButtonActivator.IsActive);
        Tap(tabs[1].tabButton);
        Assert.All(ListOf(season), static mission => Assert.Equal(MissionCategory.Daily, mission.Category));
        Assert.Equal(2, ListOf(season).Count);
    }

    /// <summary>
    /// Read afresh after a tap, since the container's current list follows the chosen tab: 10
    /// missions under the first, 2 under the daily one.
    /// </summary>
    private static List<MissionContentBase> ListOf(EventContentSeasonInfo season) =>
        ZorvAccount.Instance.EventContentMission.GetEventContentMissionContainer(season.EventContentId)!.CurrentMissionContentList;

    [Fact]
    public void Without_dice_the_race_says_what_is_missing()
    {
        var race = Enter<UISportsDiceRace>(static screen => screen.SampleLoading());
        var cost = new ParcelInfo(ParcelType.Item, 8182, 1);
        // An empty inventory leaves no dice to pay with, so the tap must lead to the message.
        ZorvAccount.Instance.ItemInventory.Sync(Array.Empty<ItemDB>(), true);
        Tap(race.playDiceButton);
        // Waits for the end of the popup's animation and for input to be free again, not just for
        // the popup to be there.
        Assert.True(World.Until(() => Manager.GetOpened<UIPopup_System>() is { IsAnimationEnd: true } && UIManager.CanInputLayer.CanInput, 3));
        Assert.Contains(DataManager.Need<LocalizeEtcData>().GetName(cost), Manager.Get<UIPopup_System>()!.Read("MessageLabels[0]"),
            StringComparison.Ordinal);
    }

    /// <summary>Each looked open on its event's page, and only a touch told that it wasn't.</summary>
    [Theory]
    [InlineData(EventContentType.MiniGameShooting)]
    [InlineData(EventContentType.MiniGameTBG)]
    public void A_game_that_opens_later_than_its_event_carries_a_lock_there(EventContentType game)
    {
        var button = Enter<UIEventLobby>(static screen => screen.SampleLoading()).quickButton;
        var loading = button.StartRoutine(button.CoLoadTextures(DataManager.Need<EventContentData>().SeasonInfos
            .First(season => season.EventContentType == game)));
        Assert.True(World.Until(() => loading is { IsDone: true }, 5));
        // Locked first and then open, so that the lock is seen both to come and to go.
        foreach (var reason in new[] { OpenConditionLockReason.Level, OpenConditionLockReason.None })
        {
            ZorvAccount.Instance.OpenCondition.Sync(new() { [OpenConditionContent.EventStage_1] = reason });
            button.RefreshCollectionButton();
            Assert.Equal(reason != OpenConditionLockReason.None, button.OpenConditionController.Disable!.ActiveSelf);
        }
    }

    /// <summary>Asked before, a player would agree to lose what is left, and be refused.</summary>
    [Fact]
    public void The_next_box_is_offered_once_the_prizes_are_out()
    {
        var draw = Enter<UIEventBoxGacha>(static screen => screen.SampleLoading());
        // Nothing may open within a second while prizes are left. The empty list synced below,
        // followed by Refresh, is what lets a tap on the same button open the popup.
        ScreenDriver.TapMiddle(draw.refreshButton);
        Assert.False(World.Within(1, Manager.IsOpened<UIPopup_System>));
        ZorvAccount.Instance.EventContentInfo.SyncBoxGachaDB(Fair(EventContentType.BoxGacha).EventContentId,
            new() { EventContentId = 818, Round = 1 }, []);
        draw.Refresh(true);
        Tap(draw.refreshButton);
        Assert.True(World.Until(Manager.IsOpened<UIPopup_System>, 3));
    }

    [Fact]
    public void Members_that_bring_more_of_a_stages_coins_are_marked()
    {
        var account = SampleAccount.FillTeam();
        var record = account.EchelonInfo.GetEchelon(EchelonType.Adventure, 1).DB!;
        // The sample team is an adventure team; turned into an event one and synced, it can serve
        // the formation screen of an event stage.
        record.EchelonType = EchelonType.EventContent;
        account.EchelonInfo.Sync(record);
        // Picks a stage for which member 10002 brings a bonus, so that there can be a mark at all.
        var stage = DataManager.Need<EventContentData>().StageInfos
            .First(static stage => EventContentService.BestBonusOf(stage, 10002).Share > 0);
        var team = Open<UIFormation>(screen => screen.Init(UIFormation.From.EventSubStage, stage.UniqueId, null, StageTopography.Street,
            null, 0, false)).UIEchelonInfo;
        Assert.True(World.Until(() => team.Init, 20));
        var marks = team.Positions.Concat<FormationPosition>(team.SupportPositions).Where(static position => position.Occupant != null)
            .Select(position => (IsMarked: position.BuffOnObject!.ActiveSelf,
                BringsMore: EventContentService.BestBonusOf(stage, position.Occupant!.UniqueId).Share > 0)).ToArray();
        Assert.All(marks, static mark => Assert.Equal(mark.BringsMore, mark.IsMarked));
        // Both kinds must occur; were the members all marked or all unmarked, the check above
        // would hold without telling them apart.
        Assert.Equal(2, marks.Distinct().Count());
    }

    /// <summary>The lobby's pictures take turns, but not under a finger.</summary>
    [Fact]
    public void A_picture_stays_as_long_as_a_finger_lies_on_it()
    {
        var lobby = Open<Zorv.Screens.UILobby>(static lobby => lobby.Sample());
        var pictures = lobby.GetComponentInChildren<UILobbyEventScrollController>()!;
        World.Frames(60);
        // Takes a picture whose middle a touch really reaches, since others may lie outside the
        // view or under something else.
        var button = pictures.GetComponentsInChildren<UILobbyEventScrollElement>()
            .First(static picture => InterfaceInput.Find(ScreenDriver.MiddleOf(picture.BannerBtn)) == picture.BannerBtn.SceneObject).BannerBtn;
        var pixel = ScreenDriver.MiddleOf(button);
        var place = button.Transform.Position;
        Input.Report(0, TouchPhase.Began, pixel);
        // The finger lies still for 480 frames, in which the picture must not move. It is then
        // taken away as canceled, not ended, so that it doesn't make a tap.
        World.Frames(60 * 8);
        Assert.Equal(place, button.Transform.Position);
        Input.Report(0, TouchPhase.Canceled, pixel);
        // Shows that the picture does move once it is let go, without which the check above would
        // prove little.
        Assert.True(World.Until(() => button.Transform.Position != place, 8));
    }
}

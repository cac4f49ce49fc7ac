/*
 * Opens card layouts and student screens in the sample world, taps them, and reads the result from
 * their widgets or from the messages they send. The constructor registers the small UIFirst layout
 * that the first three tests share, and attaches one listener to three message types before
 * anything is tapped. That listener turns each message into a short text in told, so a tap that
 * must stay silent shows up as a missing entry. The later tests open larger screens on sample data
 * and advance frames, because those screens change over time.
 */
using Zorv.Engine.Testing;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Game.Tests.Ui;

[Collection(World.Collection)]
public sealed class StudentCardTests : SampleScreenTest
{
    /// <summary>
    /// Entries stand in the order of the taps, so comparing the whole list also proves that no
    /// further message came.
    /// </summary>
    private readonly List<string> told = [];

    public StudentCardTests(SampleWorld sample)
        : base(sample)
    {
        // The card called one stands before two, and the first test relies on that order when it
        // picks the cards out of the screen.
        Screens.Add("ui/UIFirst", "ui",
            "screen UIFirst\n  use CharacterCard name=one at=-600,0\n  use CharacterCard name=two at=-200,0\n  use EquipmentCard name=piece at=300,0\n");
        MessagingSystem.Instance.AttachListener<ClickCharacterCardMessage>(Note);
        MessagingSystem.Instance.AttachListener<ClickEmptyCharacterCardMessage>(Note);
        MessagingSystem.Instance.AttachListener<EquipmentSlotClickMessage>(Note);

        bool Note(BaseMessage message)
        {
            // Of the attached types, ClickEmptyCharacterCardMessage is the one left for the last
            // arm, and it carries no id into the text.
            told.Add(message switch
            {
                ClickCharacterCardMessage click => $"student {click.UniqueId}",
                EquipmentSlotClickMessage click => $"slot {click.SlotIndex}",
                _ => "empty",
            });
            return true;
        }
    }

    /// <summary>
    /// The two ids differ on purpose: Student(2) has ServerId 2 and UniqueId 10002. Clicks report
    /// the UniqueId, so a test expecting "student 1" here would fail if the record's id were kept
    /// as 1 and 10001 were reported; see which id a card is compared with before changing the
    /// offset.
    /// </summary>
    private static CharacterObject Student(long serverId, int level = 1) =>
        new(new CharacterDB
        {
            ServerId = serverId,
            UniqueId = 10000 + serverId,
            Level = level,
            StarGrade = 3,
            EquipmentServerIds = [0, 0, 0]
        });

    [Fact]
    public void Only_the_players_own_students_answer_a_touch_and_one_selection_moves_all_cards()
    {
        // The pattern matches exactly two cards. With another number both variables become null
        // and the test stops at the next call.
        var (one, two) = Open<UIFirst>().GetComponentsInChildren<UICharacterCard>() is [var first, var second] ? (first, second) : default;
        one.SetData(Student(1), false, RewardTag.Default);
        two.SetData(Student(2), false, RewardTag.Default);
        Tap(one);
        two.SetData(null, false, RewardTag.Default);
        Tap(two);
        // The id 10002 is that of Student(2), but here the card gets a bare id instead of a
        // record. Its tap must add nothing, so three taps leave two entries.
        two.SetUI(ParcelType.Character, 10002, -1, false, RewardTag.Default);
        Tap(two);
        Assert.Equal(["student 1", "empty"], told);

        two.SetData(Student(2), false, RewardTag.Default);
        // One message reaches both cards, and each compares the id with its own. The flag doesn't
        // decide Selected: after (2, false) card one is off and card two is on.
        foreach (var (id, on) in new[] { (1L, true), (2L, false) })
        {
            MessagingSystem.Instance.TriggerMessage(new CharacterCardSelectedMessage(id, on));
            Assert.Equal((id == 1, id == 2), (one.Selected, two.Selected));
        }
        // With true as the second argument, the card marks its selection with the ingredient
        // indicator and leaves the ordinary one hidden.
        one.SetData(Student(1), true, RewardTag.Default);
        MessagingSystem.Instance.TriggerMessage(new CharacterCardSelectedMessage(2, true));
        Assert.False(one.Selected);
        MessagingSystem.Instance.TriggerMessage(new CharacterCardSelectedMessage(1, true));
        Assert.Equal((true, true, false), (one.Selected, one.SelectedAsIngredientIndicator!.ActiveSelf, one.SelectedIndicator!.ActiveSelf));
        one.SetDisable(true);
        Tap(one);
        // Still the two entries from the first part, so the disabled card sent nothing.
        Assert.Equal(2, told.Count);
    }

    [Fact]
    public void A_card_that_was_only_a_picture_shows_a_whole_student_again()
    {
        var card = Open<UIFirst>().GetComponentInChildren<UICharacterCard>()!;
        // Showing a bare picture hides the star grade. The same card is then given a full record,
        // which must bring back what was hidden.
        card.SetUITextureOnly("");
        Assert.False(card.StarGradeObject!.ActiveSelf);
        card.SetData(Student(1, 12), false, RewardTag.Default);
        Assert.Equal((true, true, "3"), (card.StarGradeObject!.ActiveSelf, card.RarityBg!.Enabled, card.StarGradeText!.Text));
        Assert.EndsWith("12", card.LevelText.Text);
    }

    [Fact]
    public void A_free_slot_offers_a_picture_and_tells_that_it_was_touched()
    {
        var card = Open<UIFirst>().GetComponentInChildren<UIEquipmentCard>()!;
        card.SetUI(1000, 0, RewardTag.Default);
        // The Student helper gives zeros for the equipment ids, so slot 2 holds nothing and the
        // card shows its lock.
        card.SetEquipmentMountingSlot(Student(1), 2);
        Assert.Equal((true, false), (card.LockItemObject!.ActiveSelf, card.NonMountItemObject!.ActiveSelf));
        Assert.Equal($"Lv.{ConstData.CommonData.EquipmentSlotOpenLevel(2)}", card.SlotOpenLevelText!.Text);
        Tap(card);
        // Plain equipment data must end the slot state: the lock goes, and the second tap no
        // longer reports slot 2.
        card.SetUI(1000, 3, RewardTag.Default);
        Tap(card);
        Assert.Equal(["slot 2"], told);
        Assert.Equal(("x3", false), (card.CountText!.Text, card.LockItemObject.ActiveSelf));
        card.SetData(null, false, RewardTag.Default);
        Assert.Equal(ParcelKeyPair.Empty, card.TooltipButton!.ParcelKey);
    }

    [Fact]
    public void The_back_key_passes_over_no_student_that_still_speaks()
    {
        SampleAccount.Fill();
        var students = ZorvAccount.Instance.CharacterInventory.All.Take(2).ToArray();
        var screen = Open<UIFavorGrowthDirecting>(open => open.SetData(students.Select(static student => student.ServerId), null));
        var first = screen.StudentName!.Text;
        // Goes back at once, while the closing control isn't shown yet. The name must survive
        // three more frames, or the first student would have been skipped.
        screen.OnBack();
        World.Frames(3);
        Assert.Equal(first, screen.StudentName.Text);
        Assert.True(World.Until(() => screen.CloseDirecting.SceneObject.ActiveSelf, 30));
        // The same call now moves on to the second student. The check needs the two students to
        // have different names.
        screen.OnBack();
        Assert.NotEqual(first, screen.StudentName.Text);
    }

    /// <summary>What needs her record would do nothing, or show the student looked at before.</summary>
    [Fact]
    public void A_student_who_is_not_here_yet_has_no_buttons_that_need_her()
    {
        SampleAccount.Fill();
        var here = ZorvAccount.Instance.CharacterInventory.All.Select(static student => student.UniqueId).ToList();
        // The first released student whose id isn't in the sample account. First throws if the
        // account already holds them all.
        var stranger = DataManager.Need<CharacterData>().GetCharacterIdsByStudentAndReleaseFilter().First(id => !here.Contains(id));
        var screen = Open<UICharacterDetail>(static open => open.Sample());
        // The owned student comes first, so the second round also proves that buttons already
        // shown are hidden again on the same screen.
        foreach (var (shown, isHere) in new[] { (here[0], true), (stranger, false) })
        {
            screen.Initialize(new CharacterDetailData([here[0], stranger], shown, null, false));
            screen.SetData();
            Assert.All(new[] { screen.ZoomButton, screen.ProfileButton, screen.CharacterCVButton },
                button => Assert.Equal(isHere, button!.SceneObject.ActiveInHierarchy));
        }
    }

    [Fact]
    public void The_buttons_over_her_picture_leave_her_alone_until_a_touch()
    {
        var screen = Open<UICharacterVisualMode>(static open => open.Sample());
        // The controls go away without any input. The ShowButton does the same at the end of the
        // test.
        Assert.True(World.Until(() => !screen.controls.ActiveSelf, 20));
        World.Tap(new(640, 300));
        Assert.True(screen.controls.ActiveSelf);
        screen.Tap("HideButton");
        Assert.Equal((false, true), (screen.controls.ActiveSelf, screen.ShowButton.SceneObject.ActiveSelf));
        Assert.True(World.Until(() => !screen.ShowButton.SceneObject.ActiveSelf, 20));
    }

    [Fact]
    public void She_appears_when_her_greatest_skill_rises()
    {
        var popup = Open<UIPopup_Skill_LevelUp>(static popup => popup.Sample());
        popup.SkillTab.SetTab(0);
        // The popup reacts to the server's answer, so the test sends that message itself instead
        // of pressing a button and making a request.
        MessagingSystem.Instance.TriggerMessage(new CharacterSkillLevelUpdateResponseMessage(WebAPIErrorCode.None, new()));
        Assert.True(World.Until(() => popup.GetComponentInChildren<PortraitSpineCharacter>() != null, 5));
    }
}

/*
 * Plays growth screens on a device with a local server and holds the preview on the screen against
 * what the tap on the growth button brings. A test walks to a screen, reads the previewed values
 * and the purse less the shown cost, taps, and reads the same things again; several also look into
 * the server's books. The preview has to be read before the tap, because panels and purse move on
 * with it. Walk plays the steps, Feed fills in the material, and Values and Number turn panels and
 * labels into things that can be compared.
 */
using System.Text.RegularExpressions;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Roads.Tests;

/// <summary>What a growth screen shows beforehand is what becomes of it, at every level that the tables know.</summary>
[Collection(World.Collection)]
public sealed partial class PromiseTests : IDisposable
{
    private const long Ren = 10001, Rover = 30001, Gold = 2_000_000_000;

    /// <summary>
    /// Ren's own id stands among the item ids too, so 900 items with that id are handed out along
    /// with the materials.
    /// </summary>
    private static readonly long[] Reports = [10, 11, 12, 13], Materials = [100, 101, 102, 103, 104, 502, Ren],
        Stones = [1, 2, 3, 4, 11, 12, 13];

    /// <summary>
    /// xUnit builds a new instance for each test, so what one test spends or writes into the books
    /// does not reach the next.
    /// </summary>
    private readonly Device device;
    private readonly Trouble trouble = new(null, default);

    /// <summary>A player that has everything, on her way into Ren's page.</summary>
    public PromiseTests()
    {
        device = new Device(trouble, Ending.Of("NewPlayer").Folder);
        // The amounts have to outlast the longest loop below: Feed needs at least one slot that
        // still takes something, and the gold must cover the whole growth.
        device.Give(60, [new(CurrencyTypes.Gold, Gold), .. Reports.Concat(Materials)
            .Select(static id => new ParcelInfo(ParcelType.Item, id, 900)),
            .. Stones.Select(static id => new ParcelInfo(ParcelType.Equipment, id, 3000))]);
    }

    public void Dispose() => device.Dispose();

    /// <summary>
    /// Each call puts a new Player on the same device, so the place in the game lives in the device
    /// alone and a walk goes on where the last one ended. A fault comes back as text and ends the
    /// test.
    /// </summary>
    private void Walk(params string[] deeds)
    {
        if (new Player(device, trouble).Walk([.. deeds.Select(Road.Read)]) is string fault)
            Assert.Fail(fault);
    }

    /// <summary>
    /// Starts at the title, so it can run only once and before other walks. Tests that change the
    /// server's books do so ahead of it, before the login. It opens the first unit of the list,
    /// which the tests take to be Ren.
    /// </summary>
    private void EnterPage() =>
        Walk("tap UITitle.screenEventTrigger", "login", "tap UINotice.closebutton", "tap UILobby.CharacterInventoryButton",
            "tap UICharacterCollection.populator.UIElements[0].units[0].detailButton", "see UICharacterDetail");

    /// <summary>
    /// Ask for a screen only after a walk has opened it; the result is not checked for null.
    /// </summary>
    private static T Screen<T>() where T : UIBase => UIManager.Instance.Get<T>()!;

    private static long Purse => ZorvAccount.Instance.GetCurrentCurrency(CurrencyTypes.Gold);

    /// <summary>
    /// The record leaves the callback through a captured variable, which relies on AtServer having
    /// run the callback by the time it returns.
    /// </summary>
    private CharacterDB Stored(long id)
    {
        CharacterDB? found = null;
        device.AtServer(call => found = call.Read(LocalServer.Books.Characters).Find(student => student.UniqueId == id));
        return found!;
    }

    [Fact]
    public void A_student_reaches_the_level_the_values_and_the_purse_that_were_shown()
    {
        EnterPage();
        Walk("tap UICharacterDetail.hasCharacterTab[1]");
        var panel = Screen<UICharacterDetail>().LevelUInfo;
        for (var feed = 0; panel.CurCharacter!.CanLevelUp(); feed++)
        {
            var student = panel.CurCharacter;
            // What is still missing to the next level: the level's experience less what the
            // student already holds. It is worked out anew each turn, since the last feed may have
            // overshot.
            Feed(panel.ExpendablesSlotList, DataManager.Need<CharacterData>().GetLevelExpData(student.Level).Exp - student.Exp, feed);
            var promised = (Values(panel.virtualCharacterInfo), Purse - panel.Cost);
            Walk("tap UICharacterDetail.LevelUInfo.UpGradeButton", "see UICharacterDetail.LevelUInfo.characterInfo");
            Assert.Equal(promised, (Values(panel.characterInfo), Purse));
            // Two panels could agree with each other and still differ from the server, so the
            // stored record is compared as well.
            var stored = Stored(Ren);
            Assert.Equal((stored.Level, stored.Exp), (panel.CurCharacter.Level, panel.CurCharacter.Exp));
        }
        // Had the loop ended early, or not run at all, its own checks would have passed; this one
        // would not.
        Assert.Equal(60, Stored(Ren).Level);
    }

    [Fact]
    public void Each_star_and_each_skill_step_brings_and_costs_what_was_shown()
    {
        device.AtServer(static call =>
        {
            // One star leaves all four steps up to five for the loop below.
            foreach (var student in call.Change(LocalServer.Books.Characters))
            {
                student.StarGrade = 1;
                student.Level = 60;
            }
        });
        EnterPage();
        Walk("tap UICharacterDetail.hasCharacterTab[2]");
        var stars = Screen<UICharacterDetail>().TranscendenceInfo;
        for (var grade = 2; grade <= 5; grade++)
        {
            var promised = (Values(stars.virtualCharacterInfo), Purse - Number(stars.CostText!));
            // The effect has to be closed before the panel can be tapped for the next star.
            Walk("tap UICharacterDetail.TranscendenceInfo.UpGradeButton",
                "tap UICharacterDetail.TranscendenceInfo.CloseEffectDirectingButton");
            Assert.Equal(promised, (Values(stars.characterInfo), Purse));
            Assert.Equal(grade, Stored(Ren).StarGrade);
        }
        Walk("tap UICharacterDetail.hasCharacterTab[0]", "tap UICharacterDetail.characterBasicInfo.skillGrowthButton",
            "see UIPopup_Skill_LevelUp");
        var skills = Screen<UIPopup_Skill_LevelUp>();
        // The inner loop has its walk as the initializer: the tab is opened once, and then the
        // skill is raised until it reports its highest level.
        for (var tab = 0; tab < 4; tab++)
            for (Walk($"tap UIPopup_Skill_LevelUp.SkillTab[{tab}]"); !skills.currentSkillInfo.IsMaxLevel;)
            {
                var promised = (Words(skills.nextSkillInfo), Purse - Number(skills.levelUpCostLabel));
                // The popup goes back to the first skill after each step.
                Walk("tap UIPopup_Skill_LevelUp.levelUpButton", $"tap UIPopup_Skill_LevelUp.SkillTab[{tab}]");
                Assert.Equal(promised, (Words(skills.currentSkillInfo), Purse));
            }
        // The pattern only gives the record a name, so that the server is asked once; it matches
        // whatever comes, and the default is not reached.
        Assert.Equal((5, 10, 10, 10),
            Stored(Ren) is var stored
                ? (stored.ExSkillLevel, stored.PublicSkillLevel, stored.PassiveSkillLevel, stored.ExtraPassiveSkillLevel) : default);

        static (int Level, string Text) Words(UISkillInfo panel) => (panel.SkillLevel, panel.DescLabel!.Text);
    }

    [Fact]
    public void A_vehicle_reaches_the_levels_and_the_stars_that_were_shown()
    {
        // The vehicle is given before the login and is the only one, which both the first unit in
        // the list and Assert.Single at the end depend on.
        device.Give(60, new ParcelInfo(ParcelType.TSS, Rover, 1));
        Walk("tap UITitle.screenEventTrigger", "login", "tap UINotice.closebutton", "tap UILobby.TSSInventoryButton",
            "tap UITSSCollection.populator.UIElements[0].units[0].detailButton", "tap UITSSDetail.InfoTab[1]");
        var (levels, stars) = (Screen<UITSSDetail>().LevelUInfo, Screen<UITSSDetail>().TranscendenceInfo);
        // Four turns make two rounds of a half and a rest; the level is not driven to its end
        // here.
        for (var feed = 0; feed < 4; feed++)
        {
            var vehicle = levels.CurCharacter!;
            Feed(levels.ExpendablesSlotList, DataManager.Need<CharacterData>().GetLevelExpData(vehicle.Level).Exp - vehicle.Exp, feed);
            var promised = (Values(levels.virtualCharacterInfo), Purse - levels.Cost);
            Walk("tap UITSSDetail.LevelUInfo.UpGradeButton", "see UITSSDetail.LevelUInfo.characterInfo");
            Assert.Equal(promised, (Values(levels.characterInfo), Purse));
        }
        for (Walk("tap UITSSDetail.InfoTab[2]"); !stars.CurCharacter!.IsMaxGrade;)
        {
            var promised = (Values(stars.virtualCharacterInfo), Purse - Number(stars.CostText!));
            Walk("tap UITSSDetail.TranscendenceInfo.UpGradeButton", "tap UITSSDetail.TranscendenceInfo.CloseEffectDirectingButton");
            Assert.Equal(promised, (Values(stars.characterInfo), Purse));
        }
        // Assert.Single checks that one vehicle is stored and hands it over, so its level and five
        // stars can be compared in the same step.
        device.AtServer(call => Assert.Equal((levels.CurCharacter!.Level, 5),
            Assert.Single(call.Read(LocalServer.Books.SupportUnits)) is var stored ? (stored.Level, stored.StarGrade) : default));
    }

    [Fact]
    public void A_weapon_reaches_the_level_the_values_and_the_purse_that_were_shown()
    {
        device.AtServer(static call => call.Change(LocalServer.Books.Characters)
            .Find(static student => student.UniqueId == Ren)!.StarGrade = 5);
        EnterPage();
        Walk("tap UICharacterDetail.characterBasicInfo.weaponInfo.weaponButton", "tap UIPopup_WeaponInfo.mountBtn",
            "tap UIPopup_WeaponInfo.closeEffectBtn", "tap UICharacterDetail.characterBasicInfo.weaponGrowthButton",
            "see UIPopup_WeaponGrowth.levelUpGrowth.info");
        var popup = Screen<UIPopup_WeaponGrowth>();
        var panel = popup.levelUpGrowth;
        for (var feed = 0; panel.Weapon!.Level < 60; feed++)
        {
            // At the cap of its stars the weapon takes no more experience, so it gains a star on
            // the other tab first. The walk then returns to the first tab, where Feed finds its
            // slots.
            if (!panel.Weapon.CanLevelUp())
            {
                var next = (popup.transcendenceGrowth, panel.Weapon.StarGrade + 1);
                Walk("tap UIPopup_WeaponGrowth.tabController[1]");
                // This is the purse that should be left, not the cost. The label is read only once
                // its tab is open.
                var price = Purse - Number(next.transcendenceGrowth.costText!);
                Walk("tap UIPopup_WeaponGrowth.transcendenceGrowth.transcendenceBtn", "tap UIPopup_WeaponGrowth.tabController[0]");
                Assert.Equal((next.Item2, price), (panel.Weapon.StarGrade, Purse));
            }
            Feed(panel.GetComponentsInChildren<UIWeaponExpExpendables>(), DataManager.Need<WeaponData>()
                .GetRequiredExpToLevelUp(panel.Weapon.Level) - panel.Weapon.Exp, feed);
            var promised = (Values(panel.VirtualWeapon!), Purse - Number(panel.costText));
            Walk("tap UIPopup_WeaponGrowth.levelUpGrowth.levelUpBtn", "see UIPopup_WeaponGrowth.levelUpGrowth.info");
            Assert.Equal(promised, (Values(panel.Weapon), Purse));
        }

        // No star is left that would let it grow on.
        Walk("tap UIPopup_WeaponGrowth.levelUpGrowth.cells[0].Bg", "see UIPopup_System.ConfirmButton");
        Assert.Equal(ScreenLooks.Localize("CanNotLevelUpAtTheMoment"), Screen<UIPopup_System>().MessageLabels[0].Text);

        // Hides the class's method of the same name within this test. The stats are joined into
        // one text because a tuple would compare a collection by reference, not by content.
        static (int Level, long Exp, string Stats) Values(WeaponObject weapon) =>
            (weapon.Level, weapon.Exp, string.Join(' ', weapon.Stats));
    }

    [Fact]
    public void A_hat_reaches_the_level_and_the_tier_that_were_shown()
    {
        EnterPage();
        Walk("tap UICharacterDetail.equipmentSlots.equipCardSlots[0]", "tap UIEquipmentChangePopup.EquipButton",
            "tap UICharacterDetail.characterBasicInfo.equipmentGrowthButton", "see UIEquipmentGrowth.LevelUp");
        var popup = Screen<UIEquipmentGrowth>();
        // Held through the whole loop, so the checks rely on growth changing this very object.
        var hat = popup.LevelUp.AssetObjectToGrow!;
        for (var feed = 0; hat.Level < 40; feed++)
        {
            // The highest level belongs to the tier: the hat rises a tier here and can then be fed
            // again.
            if (hat.IsMaxLevel)
            {
                var next = (hat.Tier + 1, Purse - Number(popup.Transcendence.CostText));
                Walk("tap UIEquipmentGrowth.Transcendence.UpGradeButton", "see UIEquipmentGrowth.LevelUp");
                Assert.Equal(next, (hat.Tier, Purse));
            }
            // Slots that hold no stones are left out, so other equipment is not fed to the hat.
            Feed(popup.LevelUp.GetComponentsInChildren<UIEquipmentExpExpendables>().Where(static slot => slot.IsStone),
                DataManager.Need<EquipmentItemData>().GetRequiredExpToLevelUp(hat.Level, (int)hat.Tier) - hat.Exp, feed);
            var promised = (popup.LevelUp.EstimatedLevel, popup.LevelUp.ExpText!.Text, Purse - Number(popup.LevelUp.CostText));
            Walk("tap UIEquipmentGrowth.LevelUp.LevelUpButton", "see UIEquipmentGrowth");
            Assert.Equal(promised, (hat.Level, hat.IsMaxLevel ? "MAX" : hat.GetExpText(true), Purse));
        }
        Assert.Equal(4, hat.Tier);
    }

    [Fact]
    public void A_keepsake_brings_and_costs_what_was_shown()
    {
        device.AtServer(static call => call.Change(LocalServer.Books.Characters)
            .Find(static student => student.UniqueId == Ren)!.FavorRank = 20);
        EnterPage();
        Walk("tap UICharacterDetail.characterBasicInfo.gearButton", "see UIPopup_GearInfo.scrollController");
        // The popup has rows for other tiers too; only those of the first tier tell what mounting
        // brings.
        var promised = Risen([.. Screen<UIPopup_GearInfo>().scrollController.UIElements.Cast<GearOptionSlotElement>()
            .Where(static row => row.tierLabel.Text == UIService.GetParcelTierText(1)).Select(static row => row.option)]);
        Walk("tap UIPopup_GearInfo.mountBtn", "see UICharacterDetail.characterBasicInfo.equipmentGrowthButton");
        Assert.Equal(promised, Values());
        Walk("tap UICharacterDetail.characterBasicInfo.equipmentGrowthButton", "see UIEquipmentGrowth.GearTranscendence.upGradeButton");
        var panel = Screen<UIEquipmentGrowth>().GearTranscendence;
        // The keepsake is on by now, so Risen starts from the raised stats and adds only what the
        // next tier shows.
        promised = Risen([.. panel.options.Where(static option => option.SceneObject.ActiveSelf)]);
        var purse = Purse - Number(panel.costLebel);
        Walk("tap UIEquipmentGrowth.GearTranscendence.upGradeButton", "see UIEquipmentGrowth.GearTranscendence");
        Assert.Equal((promised, purse), (Values(), Purse));
        device.AtServer(static call => Assert.Equal(2, Assert.Single(call.Read(LocalServer.Books.Gears)).Tier));
        Assert.False(panel.upGradeButton.SceneObject.ActiveSelf);

        static (long Attack, long Critical) Values() =>
            ZorvAccount.Instance.CharacterInventory.FindObjectsSameUniqueId(Ren)![0] is var student
            ? (student.CurrentStatValue(StatType.AttackPower), student.CurrentStatValue(StatType.CriticalPoint)) : default;

        // Adds the shown gains to the stats of this moment, so it must run before the tap. The
        // first option has to be attack and the second critical: an attack of 500 and a label of
        // "+60" promise 560.
        static (long Attack, long Critical) Risen(UIGearOption[] options) =>
            (Values().Attack + Number(options[0].statValueLabel), Values().Critical + Number(options[1].statValueLabel));
    }

    [Fact]
    public void Three_pieces_grow_in_one_go_and_what_is_taken_back_is_there_for_the_others()
    {
        device.AtServer(static call => call.Change(LocalServer.Books.Characters).ForEach(static student => student.Level = 40));
        EnterPage();
        for (var slot = 0; slot < 3; slot++)
            Walk($"tap UICharacterDetail.equipmentSlots.equipCardSlots[{slot}]", "tap UIEquipmentChangePopup.EquipButton");
        Walk("tap UICharacterDetail.characterBasicInfo.equipmentGrowthButton", "tap UIEquipmentGrowth.BatchGrowthToggle",
            "see UIEquipmentGrowth.Batch.emptyLabel");
        var batch = Screen<UIEquipmentGrowth>().Batch!;
        Walk("tap UIEquipmentGrowth.Batch.equipmentSlots[0].plusBtn");
        // One press of plus sets the mark; a second press taken back by minus must lead to the
        // same experience and cost.
        var once = (batch.expLabel.Text, batch.costLabel.Text);
        Walk("tap UIEquipmentGrowth.Batch.equipmentSlots[0].plusBtn", "tap UIEquipmentGrowth.Batch.equipmentSlots[0].minusBtn");
        Assert.Equal(once, (batch.expLabel.Text, batch.costLabel.Text));
        Walk("tap UIEquipmentGrowth.Batch.equipmentSlots[1].plusBtn", "tap UIEquipmentGrowth.Batch.equipmentSlots[2].maxBtn");
        var (gold, planned) = (Purse - Number(batch.costLabel),
            batch.equipmentSlots.ConvertAll(static slot => slot.equipmentInfo.LvText[0].Text));
        // The first answer is a refusal: what was planned still stands.
        device.Refuse(Protocol.Equipment_BatchGrowth);
        Walk("tap UIEquipmentGrowth.Batch.batchModeButton", "tap UIPopup_System.ConfirmButton",
            "tap UIEquipmentGrowth.Batch.batchModeButton", "see UIEquipmentGrowth.Batch.emptyLabel");
        // The button was tapped twice, yet the cost may be gone only once.
        Assert.Equal(gold, Purse);
        Assert.Equal(planned, batch.equipmentSlots.ConvertAll(static slot => slot.equipmentInfo.LvText[0].Text));
    }

    /// <summary>In turn: half of what the level wants, then the rest, with the least waste.</summary>
    private static void Feed(IEnumerable<UIExpendables> slots, long need, int turn)
    {
        // A need of 1 would halve to 0 on an even turn and feed nothing, hence the lower bound.
        var due = Math.Max(1, turn % 2 == 0 ? need / 2 : need);
        var sorted = slots.Where(static slot => slot.CanInputCount > 0).OrderByDescending(static slot => slot.GetFeedExp()).ToList();
        foreach (var slot in sorted)
        {
            // Larger slots round down and the smallest rounds up, so the waste stays below one
            // piece of the smallest. With 133 due and pieces of 50, 20 and 5: two leave 33, one
            // leaves 13, and (13 + 4) / 5 gives three, 2 too many.
            var count = (due + (slot == sorted[^1] ? slot.GetFeedExp() - 1 : 0)) / slot.GetFeedExp();
            slot.SetInputExpendables(count);
            due -= count * slot.GetFeedExp();
        }
        // The counts were set without a tap, so the click message is sent by hand, once and after
        // the last slot. Callers read the preview right afterwards.
        MessagingSystem.Instance.TriggerMessage(new ClickExpendablesMessage(sorted[^1]));
    }

    /// <summary>
    /// Colour marks go first, as their digits would join the number: "[3A5F00]1,200" would give
    /// 35001200 instead of 1200. Signs and separators are dropped, and a label without digits
    /// throws.
    /// </summary>
    private static long Number(Label label) => long.Parse(new string([.. Colours().Replace(label.Text, "").Where(char.IsDigit)]), null);

    /// <summary>
    /// Takes the preview panel and the real one alike, so both sides of a comparison are built in
    /// the same way.
    /// </summary>
    private static (int Level, long Exp, int Stars, long Attack, long Defense, long Health, long Healing) Values(UICharacterInfo panel) =>
        (panel.CharacterObject!.Level, panel.CharacterObject.Exp, panel.CharacterObject.StarGrade, panel.AttackValue, panel.DefenseValue,
            panel.MaxHpValue, panel.HealValue);

    /// <summary>
    /// Matches capital hex digits in brackets and, through the minus in the class, the closing mark
    /// "[-]".
    /// </summary>
    [GeneratedRegex(@"\[[0-9A-F-]+\]")]
    private static partial Regex Colours();
}

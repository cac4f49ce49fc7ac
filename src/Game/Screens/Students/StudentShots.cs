/*
 * Registers named scenes that open one screen, popup or set of cards with sample data. Register
 * ties each name to an action, partly through the helpers Vehicle, Growth and Detail. Most actions
 * fill the sample account or call the screen's own Sample, prepare the screen in the first
 * callback of OpenAsync, and choose a tab or start an effect in the second. Cards opens no screen
 * but lays its parts out on a panel of its own.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>Parts that stand in many screens, as `./play --shot` shows them by themselves.</summary>
internal static class StudentShots
{
    public static void Register()
    {
        Shots.Register("StudentCards", Cards);
        // `tab` is a new variable in each round, so each stored action keeps its own: 0 for
        // SkillRises, 1 for LesserSkillRises.
        foreach (var (name, tab) in (ReadOnlySpan<(string, int)>)[("SkillRises", 0), ("LesserSkillRises", 1)])
            Shots.Register(name, () => UIManager.Instance.OpenAsync<UIPopup_Skill_LevelUp>(static popup => popup.Sample(), popup =>
            {
                popup.SkillTab.SetTab(tab);
                popup.StartRoutine(popup.CoPlayLevelUpEffect());
            }));
        Shots.Register("NewWeaponStar", NewWeaponStar);
        Shots.Register("EquipmentBatch", static () =>
        {
            ScreenShots.Begin();
            // The function after this action is true only while the screen exists and is active.
            UIManager.Instance.OpenAsync<UIEquipmentGrowth>(static screen => screen.Sample(), static screen => screen.SampleBatch());
        }, static () => UIManager.Instance.Get<UIEquipmentGrowth>() is { SceneObject.ActiveSelf: true });
        Growth("EquipmentTier", 0);
        Growth("KeepsakeTier", 3);
        // The first number is a place in the list of owned students, the second argument the page.
        Detail("StudentLevel", 0, UICharacterDetail.LEVEL_UP);
        Detail("StudentStars", 1, UICharacterDetail.TRANSCENDENCE);
        Detail("NewStar", 1, UICharacterDetail.TRANSCENDENCE,
            static screen => screen.GetComponentInChildren<UICharacterGrowth_TranscendenceEstimation>()!.SampleRisen());
        // Opens the details of the second skill, so the student shown needs at least two.
        Detail("SkillTooltip", 0, UICharacterDetail.BASIC_INFO,
            static screen => screen.characterBasicInfo.skillInfoItems[1].OnClickDetail());
        Detail("SignTooltip", 0, UICharacterDetail.BASIC_INFO,
            static screen => screen.GetComponentsInChildren<WordTooltip>().Last().OnClick());
        Vehicle("VehicleLevel", UITSSDetail.Level);
        Vehicle("VehicleStars", UITSSDetail.Stars);
        Vehicle("NewVehicleStar", UITSSDetail.Stars, static screen => screen.TranscendenceInfo.SampleRisen());
        // A place below 0 asks for a student that the account doesn't own.
        Detail("Stranger", -1, UICharacterDetail.BASIC_INFO);
        Detail("StrangerProfile", -1, UICharacterDetail.PROFILE);
    }

    /// <summary>
    /// `then` runs right after the tab is set, without the wait that Detail has.
    /// </summary>
    private static void Vehicle(string name, int page, Action<UITSSDetail>? then = null) => Shots.Register(name, () =>
        UIManager.Instance.OpenAsync<UITSSDetail>(static screen => screen.Sample(), screen =>
        {
            screen.InfoTab.SetTab(page);
            then?.Invoke(screen);
        }));

    private static void NewWeaponStar() => UIManager.Instance.OpenAsync<UIPopup_WeaponGrowth>(static popup =>
    {
        // The account is filled while the popup is being prepared, because Initialized needs the
        // weapon's bearer from it.
        var weapons = SampleAccount.Fill().WeaponListInfo;
        var weapon = weapons.All.First();
        // Id, level and bearer are copied from the weapon found, so that only the star grade is
        // chosen here.
        weapons.Sync([new WeaponDB
        {
            UniqueId = weapon.UniqueId,
            Level = weapon.Level,
            StarGrade = 2,
            BoundCharacterServerId = weapon.BoundCharacterServerId,
        }], true);
        popup.Initialized(weapon.BoundCharacterServerId, true);
    }, static popup =>
    {
        // The tab comes first, so that the effect plays on the page that is open.
        popup.tabController.SetTab(UIPopup_WeaponGrowth.TRANSCENDENCE);
        popup.StartRoutine(popup.transcendenceGrowth.CoPresent());
    });

    /// <summary>A piece at its highest level and a keepsake, each before its next tier.</summary>
    private static void Growth(string name, int tab) => Shots.Register(name, () =>
    {
        ScreenShots.Begin();
        var account = SampleAccount.Fill();
        // The student must wear something in slot 0 and have a keepsake of tier 1, as one account
        // serves both tabs. First throws if nobody fits.
        var student = account.CharacterInventory.All.First(static student => student.IsEquipped(0)
            && DataManager.Need<GearData>().TryGetGearDataByCharacterId(student.UniqueId, 1, out _));
        var piece = account.EquipmentInventory.Find(student.GetEquipmentItemServerId(0))!;
        // The same ServerId makes this an update of the worn piece. Its level becomes the maximum
        // of its own row, while its tier stays, so the next step is a new tier.
        account.EquipmentInventory.Sync(
            [new EquipmentDB { ServerId = piece.ServerId, UniqueId = piece.UniqueId, Tier = (int)piece.Tier,
                Level = (int)piece.EquipmentExcel.MaxLevel, BoundCharacterServerId = student.ServerId }], false);
        if (DataManager.Need<GearData>().TryGetGearDataByCharacterId(student.UniqueId, 1, out var keepsake))
            account.GearListInfo.Sync([GearDB.Create(keepsake.Id, 4, student.ServerId)], true);
        // `tab` matters only here: the data is the same for both names, and the toggle decides
        // which piece is seen.
        UIManager.Instance.OpenAsync<UIEquipmentGrowth>(screen => screen.Initialized(student, true), screen => screen.SetToggle(tab));
    }, static () => UIManager.Instance.Get<UIEquipmentGrowth>() is { SceneObject.ActiveSelf: true });

    /// <summary>A page of the detail screen, of an owned student or of the last that isn't.</summary>
    private static void Detail(string name, int place, int tab, Action<UICharacterDetail>? then = null) => Shots.Register(name, () =>
    {
        ScreenShots.Begin();
        var owned = SampleAccount.Fill().CharacterInventory.All.Select(static student => student.UniqueId).ToList();
        // Released students without the owned ones. It must not be empty when `place` is negative,
        // since the last of them is taken.
        List<long> wanted = [.. DataManager.Need<CharacterData>().GetCharacterIdsByStudentAndReleaseFilter().Except(owned)];
        UIManager.Instance.OpenAsync<UICharacterDetail>(screen =>
        {
            // A stranger can be leafed through the unowned only, yet the third list holds both
            // kinds, which CharacterDetailData sorts into owned and not owned.
            screen.Initialize(place < 0 ? new CharacterDetailData(wanted, wanted[^1], [.. owned, .. wanted], false)
                : new CharacterDetailData(owned, owned[place], owned, false));
            // Set before the screen opens; SampleOpened follows in the second callback.
            screen.SampledTab = tab;
        }, screen =>
        {
            screen.SampleOpened();
            if (then != null)
                screen.StartRoutine(Later(screen, then));
        });
    }, static () => UIManager.Instance.Get<UICharacterDetail>() is { SceneObject.ActiveSelf: true });

    /// <summary>Once everything has come to its place.</summary>
    private static IEnumerator Later(UICharacterDetail screen, Action<UICharacterDetail> then)
    {
        // Asks again each frame, so `then` finds the screen at rest and not halfway through its
        // opening.
        while (!screen.IsAnimationEnd)
            yield return null;
        then(screen);
    }

    private static void Cards()
    {
        ScreenShots.Begin();
        var account = SampleAccount.Fill();
        var owned = account.CharacterInventory.All.ToArray();
        // Takes the layer of the screen root, under which it hangs.
        var panel = new SceneObject("Cards",
            UIManager.Instance.screenRoot.Transform)
        { Layer = UIManager.Instance.screenRoot.SceneObject.Layer }.AddComponent<Panel>();
        // Two rows of eight. Cards 0 to 4 show owned students, so there must be at least five; 5
        // has no student, 6 is disabled, and the rest are made from ids.
        for (var i = 0; i < 16; i++)
        {
            // The division is between integers: card 11 gets column 3 and height 430 - 1 * 340 =
            // 90.
            var card = Make<UICharacterCard>("CharacterCard", panel, i % 8, 430 - i / 8 * 340);
            if (i is 0 or 1 or 2 or 3 or 4)
                card.SetData(owned[i], i == 4, RewardTag.Default);
            else if (i == 5)
                card.SetData(null, false, RewardTag.Default);
            else if (i == 6)
                card.SetDisable(true);
            else
                card.SetUI(ParcelType.Character, owned[i % owned.Length].UniqueId, -1, i == 8, RewardTag.Default);
            card.Selected = i is 1 or 4;
            // Seven marks for the cards 9 to 15, one each: card 9 shows the first, card 15 the
            // last. Another mark needs another card, and a longer loop.
            var marks = new[] { card.LeaderMark, card.ReadyMark, card.UsingMark, card.BlackListMark, card.AssistMark, card.MulliganMark,
                card.PresetDimMark };
            if (i >= 9)
                marks[i - 9]!.SetActive(true);
        }
        var pieces = account.EquipmentInventory.All.ToArray();
        // A third row, below the students. Eight pieces must exist: the first five are shown as
        // objects, the others by id with 15, 18 and 21 as the second value.
        for (var i = 0; i < 8; i++)
        {
            var card = Make<UIEquipmentCard>("EquipmentCard", panel, i, -300);
            if (i < 5)
                card.SetData(pieces[i], false, RewardTag.Default);
            else
                card.SetUI(pieces[i].UniqueId, i * 3, RewardTag.Default);
            // Cards 1 and 3 get the last student but one, card 4 the last, so two students must
            // exist.
            if (i is 1 or 3 or 4)
                card.SetEquipmentMountingSlot(owned[i == 4 ? ^1 : ^2], i == 4 ? 2 : 0);
            card.Selected = i == 2;
        }
    }

    /// <summary>
    /// Loads the template at once and puts the new card under the panel. A part that isn't found
    /// throws here.
    /// </summary>
    private static T Make<T>(string part, Panel panel, int column, float height) where T : Component
    {
        var card = AssetLoader.LoadNow($"ui/parts/{part}").As<Template>()!.Create(panel.Transform).GetComponent<T>()!;
        // Subtracting 3.5 centres eight columns: column 0 lies at -1050, column 7 at 1050.
        card.Transform.LocalPosition = new((column - 3.5f) * 300, height, 0);
        return card;
    }
}

/*
 * Builds the table that tells, for each kind of dialog node, which window opens and which family
 * it belongs to. RegisterStoryWindows fills it: rows of type, name and settings go through
 * AddStoryRows, and classes that need no row go through AddStoryWindow. Both register the class
 * with WindowClass first and then keep a pointer to it in story_windows. StoryWindow::Of reads the
 * table, so the registration has to run before a cutscene asks for a window.
 */
#include <map>

#include "common/l.h"
#include "ui/lists/letter_scroll.h"
#include "ui/place.h"
#include "ui/sound/sound.h"
#include "ui/windows/needs_opener.h"
#include "ui/windows/window_class.h"
#include "world/cutscenes/story_window.h"
#include "world/cutscenes/windows/ui_cutscene_banners.h"
#include "world/cutscenes/windows/ui_cutscene_casket.h"
#include "world/cutscenes/windows/ui_cutscene_character_fact.h"
#include "world/cutscenes/windows/ui_cutscene_intro_location_pan.h"
#include "world/cutscenes/windows/ui_cutscene_letter.h"
#include "world/cutscenes/windows/ui_cutscene_story_item.h"
#include "world/cutscenes/windows/ui_cutscene_wedding.h"
#include "world/cutscenes/windows/ui_location_background_image_impl.h"

namespace game {
namespace {

using Family = StoryWindow::Family;

// Holds one entry for each type. A std::map keeps its nodes in place, so a pointer given out by Of
// survives later insertions, but assigning to a type that is already there changes what the
// pointer shows.
std::map<CutsceneDialogType, StoryWindow> story_windows;

// One line of the tables below. Type and name are both written out because neither follows from
// the other: LETTER_SCREEN_RUINGTON goes with "UICutsceneLetterRuington", and LETTER_WROTH and
// LETTER_WROTH_CLEAR share a single name.
template <class Window>
struct StoryWindowRow {
  CutsceneDialogType type;
  const char* name;
  // May be left out, as for LETTER_JAMES, and the window then gets the defaults of its class's
  // Row.
  typename Window::Row row = {};
};

// Window is deduced from the type of the list, which is why the callers declare their rows as
// typed variables first. A bare braced list in the call would leave the compiler nothing to deduce
// it from.
template <class Window>
void AddStoryRows(Family family, std::initializer_list<StoryWindowRow<Window>> rows) {
  for (const auto& [type, name, row] : rows) {
    // The name must be registered before Named looks it up on the next line. A name that is listed
    // twice is registered twice, so its rows have to agree, as both rows of
    // "UICutsceneLetterWroth" do with Blot.
    WindowClass::Register<Window>(name, row);
    // Assignment replaces whatever the type had before. The braces leave own_window out, so it
    // becomes null even if the former entry had one.
    story_windows[type] = {family, &WindowClass::Named(name)};
  }
}

// For a class that serves without a row. It is registered and found by its C++ type instead of by
// a name.
template <class Window>
void AddStoryWindow(CutsceneDialogType type, Family family) {
  WindowClass::Register<Window>();
  story_windows[type] = {family, &WindowClass::Of<Window>()};
}

// Gives the path of an animated part inside its anchor: "medallion" becomes
// "medallion_anchor/medallion_anim". The prefab's objects must follow this naming for the path to
// be found.
std::string Anchored(const std::string& name) {
  return name + "_anchor/" + name + "_anim";
}

// The decoration of NEW_ROOM. It plays a sound as well as writing the title, so each call is
// heard.
void AnnounceNewRoom(Place root) {
  root["title"].Write(L::T("Комната открыта!"));
  Sound::PlayOnceAt("sound/ui/unlock_new_room");
}

// The title lies in two labels, and each half is translated by itself. The words after /note are
// part of the string that L::T receives, so editing them changes what it is asked for.
void WriteMagazineTitle(Place root) {
  root["magazine_close/title_text_01"].Write(L::T("Дамский /note part 1 of Ladies' Magazine cover title"));
  root["magazine_close/title_text_02"].Write(L::T("Журнал /note part 2 of Ladies' Magazine cover title"));
}

// The scroll goes on the object that holds the letter's text: the row of LETTER_POETRY names a
// label further down the same path, under "image/scroll_view".
void MakeScrollable(Place root) {
  AddComponentOnce<LetterScroll>(root["image/scroll_view"]);
}

// The flag is a template argument so that each variant is a function of a Place alone, as the
// other decorations are. PORTRAIT_EDWARD_RUINED shows the cut and PORTRAIT_EDWARD_NORMAL hides it.
// Both set it outright, so neither depends on how the prefab was saved.
template <bool shown>
void ShowCut(Place root) {
  root["portrait_cut_image"].Show(shown);
}

void RegisterLetters() {
  using enum CutsceneDialogType;
  using enum UICutsceneLetter::Effect;
  // A lone value such as {Stamp} is the letter's effect. The letters with a present and from Bill
  // leave the effect at its default, and set a wait before the text and is_on_object by name
  // instead. A letter without braces takes the defaults throughout.
  const std::initializer_list<StoryWindowRow<UICutsceneLetter>> rows{
      {LETTER, "UICutsceneLetterLegacy"},
      {LETTER_RIRE, "UICutsceneLetterRire", {Stamp}},
      {LETTER_SLAGGER, "UICutsceneLetterSlagger"},
      {LETTER_WROTH, "UICutsceneLetterWroth", {Blot}},
      {LETTER_WROTH_CLEAR, "UICutsceneLetterWroth", {Blot}},
      {LETTER_JAMES, "UICutsceneLetterJames"},
      {LETTER_FATHER, "UICutsceneLetterFather"},
      {LETTER_DEDUDOV, "UICutsceneLetterDedudov"},
      {LETTER_WROTH_OUTGOING, "UICutsceneLetterWrothOutgoing", {Stamp}},
      {LETTER_ANONYMOUS, "UICutsceneLetterAnonymous"},
      {LETTER_APPLEKIN, "UICutsceneLetterApplekin"},
      {LETTER_SMUDGE, "UICutsceneLetterSmudge"},
      {LETTER_APPLEKIN_PORTRAIT, "UICutsceneLetterApplekinPortrait"},
      {LETTER_SCREEN_DAVID, "UICutsceneLetterScreenDavid"},
      {LETTER_WROTH_YOUNG_INCOMING, "UICutsceneLetterWrothYoungIncoming"},
      {LETTER_VERAZ_YOUNG_INCOMING, "UICutsceneLetterVerazYoungIncoming"},
      {LETTER_DEDUDOV_OUTGOING, "UICutsceneLetterDedudovOutgoing", {Stamp}},
      {LETTER_GREZINNA, "UICutsceneLetterGrezinna"},
      {LETTER_VIATVIL, "UICutsceneLetterViatvil", {Fold}},
      {LETTER_SCREEN_ANONYMOUS_WITHOUT_PORTRAIT, "UICutsceneLetterScreenAnonymousWithoutPortrait", {Fold}},
      {LETTER_SLAGGER_WITHOUT_PORTRAIT, "UICutsceneLetterSlaggerWithoutPortrait"},
      {LETTER_SCREEN_EDWARDS_FATHER, "UICutsceneLetterScreenEdwardsFather", {Fold}},
      {LETTER_SCREEN_EDWARD, "UICutsceneLetterScreenEdward", {Fold}},
      {LETTER_WITH_PRESENT, "UICutsceneLetterWithPresent", {.wait_before_text = 0.5f, .is_on_object = true}},
      {LETTER_FROM_BILL, "UICutsceneLetterFromBill", {.wait_before_text = 0.3f, .is_on_object = true}},
      {LETTER_SCREEN_RYDALKINS, "UICutsceneLetterScreenRydalkins", {Fold}},
      {LETTER_SCREEN_ANONYMOUS_THEATRE, "UICutsceneLetterScreenAnonymousTheatre", {Fold}},
      {LETTER_SCREEN_RUINGTON, "UICutsceneLetterRuington"},
  };
  AddStoryRows(Family::Letter, rows);
}

void RegisterStoryItems() {
  using enum CutsceneDialogType;
  // These three parts recur in many rows, so their paths are built once: object stands for
  // "object_anchor/object_anim", and the others follow suit.
  const std::string object = Anchored("object"), portrait = Anchored("portrait"), page = Anchored("page");
  // Short rows give the root and then the states by position, as {object, {"open_box"}} does;
  // longer ones name their fields. Named fields must keep the order in which Row declares them, or
  // the code won't compile. ACCOUNT_BOOK lists two states, and they stand in the order of its
  // pages. The two written notes share a root and label paths but differ in their use of
  // "open_02": the outgoing one has it as its opening, the incoming one as a state. Both close
  // with "close_02".
  const std::initializer_list<StoryWindowRow<UICutsceneStoryItem>> rows{
      {MEDALLION, "UIMedallion", {Anchored("medallion")}},
      {NEW_ROOM, "UINewRoom", {.root = Anchored("new_room"), .decorate = AnnounceNewRoom}},
      {PORTRAIT_MOTHER, "UIPortraitMother", {portrait}},
      {HANDKERCHIEF, "UIHandkerchief", {Anchored("handkerchief")}},
      {MAGAZINE_LADIES,
       "UICutsceneLadiesMagazine",
       {.root = Anchored("magazine"), .states = {"open_02"}, .decorate = WriteMagazineTitle}},
      {CARRIAGES, "UICutsceneCarriages", {Anchored("carriages"), {"open_02"}}},
      {CARD_KING_OF_SPADES, "UICutsceneCardKingOfSpades", {Anchored("card"), {"flip"}}},
      {EDWARDS_BEDROOM, "UICutsceneEdwardsBedroom", {Anchored("servant_call_card")}},
      {PORTRAIT_FATHER, "UICutscenePortraitFather", {portrait}},
      {PORTRAIT_EDWARD_RUINED, "UICutscenePortraitEdwardRuined", {.root = portrait, .decorate = ShowCut<true>}},
      {PORTRAIT_EDWARD_NORMAL, "UICutscenePortraitEdwardNormal", {.root = portrait, .decorate = ShowCut<false>}},
      {PORTRAIT_REGINA_WROTH_YOUNG, "UICutscenePortraitReginaWrothYoung", {Anchored("portrait_regina")}},
      {DIADEM, "UICutsceneDiadem", {Anchored("diadem")}},
      {BALL_BOOK, "UICutsceneBallBook", {object, {"open_box"}}},
      {PORTRAIT_ALLENS_PARENTS_CLEAN, "UIPortraitAllensParentsClean", {object, {"clean"}}},
      {PORTRAIT_ALLENS_PARENTS, "UIPortraitAllensParents", {object, {"flip"}}},
      {RING, "UIRing", {.root = object, .states = {"open_box"}, .step_sound = "sound/cutscene/drama_appear_sfx"}},
      {PORTRAIT_EMMA_DEDUDOV, "UICutscenePortraitEmmaDedudov", {portrait, {"open_frame"}}},
      {ALLENS_FATHERS_SMOKING_PIPE, "UICutsceneAllensFathersSmokingPipe", {object}},
      {BALL_BOOK_SPROUNTS, "UICutsceneBallBookSprouts", {object, {"open_box"}}},
      {PORTRAIT_MOTHER_FASHIONABLE, "UIPortraitMotherFashionable", {portrait}},
      {PORTRAIT_ZLATA, "UIPortraitZlata", {object, {"open_note"}}},
      {OUIJA_BOARD, "UIOuijaBoard", {object}},
      {PORTRAIT_LITTLE_MARY, "UIPortraitLittleMary", {portrait}},
      {FIREWORKS_SCHEME_PIECE_01, "UIFireworksSchemePiece1", {page}},
      {FIREWORKS_SCHEME_PIECE_02, "UIFireworksSchemePiece2", {page}},
      {FIREWORKS_SCHEME, "UIFireworksScheme", {.root = "", .states = {"open_scheme"}, .closing = "close_scheme"}},
      {PORTRAIT_GOLDA_APPLETON_TELESCOPE, "UIPortraitGoldaAppletonTelescope", {portrait}},
      {PORTRAIT_RIRE, "UIPortraitRire", {portrait}},
      {LETTER_OPENER, "UILetterOpener", {Anchored("letter_opener"), {"turn"}}},
      {KNIGHT_DIAGRAM, "UICutsceneKnightDiagram", {page}},
      {CANDY_BOX, "UICutsceneCandyBox", {object, {"open_02"}}},
      {BOOK_POEMS_QUESTIONABLE,
       "UICutsceneQuestionablePoetryBook",
       {.root = "", .states = {"open_02"}, .opening = "open_01"}},
      {HOUSE_MAP, "UIHouseMap", {.root = "", .states = {"open_02"}, .opening = "open_01"}},
      {HILL_CLOTH_PIECE, "UICutsceneHillClothPiece", {object}},
      {BROKEN_CHAIR_LEG, "UICutsceneBrokenChairLeg", {object}},
      {EMPTY_FRAME, "UICutsceneEmptyFrame", {portrait}},
      {PORTRAIT_PARENTS, "UIPortraitParents", {portrait}},
      {SACHET_REGINA_WROTH, "UISachetReginaWroth", {object}},
      {STATFALL, "UIStoryItemsStarfall", {object}},
      {TORN_GLOVE, "UITornGlove", {object}},
      {BROKEN_SHOE, "UIBrokenShoe", {object}},
      {JANES_EMBROIDERY, "UIJanesEmbroidery", {object}},
      {STASH_EDWARD, "UICutsceneStashEdward", {object, {"open_02"}}},
      {ALCHEMICAL_SCROLL, "UIAlchemicalScroll", {object}},
      {AGREEMENT, "UICutsceneAgreement", {"", {"open_02"}}},
      {MORTGAGE, "UICutsceneMortgage", {"", {"open_02"}}},
      {EDWARDS_PICTURE, "UICutsceneEdwardsPicture", {portrait}},
      {EDWARDS_WATCH, "UIEdwardsWatch", {object, {"open_02"}}},
      {GIFT_FOR_HILL, "UIGiftForHill", {Anchored("gift_for_hill")}},
      {CARICATURE_REGINA_WROTH, "UICutsceneCaricatureReginaWroth", {page, {"flip"}}},
      {CARNATION_BROOCH, "UICutsceneCarnationBrooch", {Anchored("carnation_brooch"), {"open_box"}}},
      {HANDKERCHIEF_FLOWER, "UICutsceneHandkerchiefFlower", {Anchored("handkerchief")}},
      {PORTRAIT_ANNA, "UICutscenePortraitAnna", {object, {"open_note"}}},
      {CARICATURE_PITER, "UICutsceneCaricaturePiter", {page, {"flip"}}},
      {WRITTEN_NOTE_OUTGOING,
       "UICutsceneWrittenNoteOutgoing",
       {.root = Anchored("note_for_allen"),
        .title = "note/note_close/text",
        .text = "note/note_open/text",
        .opening = "open_02",  // it is read first, and then folded
        .closing = "close_02"}},
      {WRITTEN_NOTE_INCOMING,
       "UICutsceneWrittenNoteIncoming",
       {.root = Anchored("note_for_allen"),
        .states = {"open_02"},
        .title = "note/note_close/text",
        .text = "note/note_open/text",
        .closing = "close_02"}},
      {DOCS_SLAGGER,
       "UICutsceneDocsSlagger",
       {.root = Anchored("passport"),
        .states = {"open_02"},
        .text = "passport_open/text_container/text",
        .signature = "passport_open/text_container/signature"}},
      {ACCOUNT_BOOK,
       "UICutsceneAccountBook",
       {.root = object,
        .states = {"open_02", "open_03"},
        .title = "book/book_open/note/title_text",
        .text = "book/book_open/note/message_text",
        .signature = "book/book_open/note/signature_text"}},
      {LETTER_POETRY,
       "UICutsceneLetterPoetry",
       {.root = object,
        .states = {"flip"},
        .title = "image/title_text",
        .text = "image/scroll_view/viewport/rect_mask/letter_txt",
        .steps_by_buttons_only = true,
        .decorate = MakeScrollable}},
      {PLAYBILL, "UICutscenePlaybill", {.root = portrait, .title = "portrait_anim/portrait_image/text"}},
      {PLAY_PAGE,
       "UICutscenePlayPage",
       {.root = Anchored("play_page"),
        .states = {"flip"},
        .title = "play_page_open/text_01",
        .text = "play_page_open/text_02",
        .signature = "play_page_open/text_03"}},
      {POEM, "UICutscenePoem", {.root = object, .states = {"open_note"}, .text = "note/note_open/text_container/text"}},
  };
  // Every row above is a PagedNote, even one without states, such as HANDKERCHIEF.
  AddStoryRows(Family::PagedNote, rows);
}

void RegisterPages() {
  using enum CutsceneDialogType;
  // Both button paths begin with a slash because they are appended to an anchored part's path.
  const std::string close = "/close_btn_anchor/close_btn_anim/close_btn";
  const std::string go_on = "/continue_btn_anchor/continue_btn_anim/continue_btn";
  // Builds the row of a sheet whose labels lie on its image. sheet("page") gives
  // "page_anchor/page_anim/page_image/title_text" for the title, message_text beside it for the
  // text, and a button under "page_anchor/page_anim". The final true makes the button say that it
  // closes. The return type is written out because a lambda can't deduce one from a braced list.
  const auto sheet = [&](const std::string& name) -> UICutscenePage::Row {
    const std::string image = Anchored(name) + "/" + name + "_image";
    return {image + "/title_text", image + "/message_text", Anchored(name) + close, true};
  };
  // Newspapers and diary pages differ only in type and window name, so all of a kind copy one row.
  // A change to sheet therefore reaches every one of them, and their prefabs must keep the same
  // structure.
  const UICutscenePage::Row newspaper = sheet("newspaper"), diary = sheet("page");
  const std::string object = Anchored("object"), book = Anchored("book");
  // A path that is left out stays empty, and UICutscenePage then writes no such label: BOOK has no
  // title, and ALCHEMICAL_BOOK has neither title nor text. NOTE_LOVE uses the close button's path
  // but leaves says_close false, so its button still asks for a tap to go on.
  const std::initializer_list<StoryWindowRow<UICutscenePage>> rows{
      {BOOK, "UIBook", {.text = book + "/book_open_image/mark/text", .button = book + go_on}},
      {NOTE_FOR_SLAGGER, "UINoteForSlagger", {.text = object + "/image/note/letter_txt", .button = object + go_on}},
      {NOTE_LOVE, "UINoteLove", {object + "/image/title_text", object + "/image/text", object + close}},
      {ALCHEMICAL_BOOK, "UIAlchemicalBook", {.button = object + go_on}},
      {NEWSPAPER, "UINewspaperSimple", newspaper},
      {NEWSPAPER_RIRE, "UINewspaperRire", newspaper},
      {NEWSPAPER_VILLAGE_BALL, "UINewspaperVillageBall", newspaper},
      {NEWSPAPER_FASHION_CLUB, "UINewspaperFashionClub", newspaper},
      {NEWSPAPER_HEARTBREAKER, "UINewspaperHeartbreaker", newspaper},
      {NEWSPAPER_SCULPTURES_EXHIBITION, "UINewspaperSculpturesExhibition", newspaper},
      {NEWSPAPER_EXHIBITION, "UINewspaperExhibition", newspaper},
      {NEWSPAPER_RUNAWAY_BRIDE, "UINewspaperRunawayBride", newspaper},
      {NEWSPAPER_NEW_HOBBY, "UINewspaperNewHobby", newspaper},
      {NEWSPAPER_MASSIVE_ESCAPE, "UINewspaperMassiveEscape", newspaper},
      {NEWSPAPER_MOOD_DRAMA, "UINewspaperMoodDrama", newspaper},
      {NEWSPAPER_DESPERATE_MADNESS, "UINewspaperDesperateMadness", newspaper},
      {NEWSPAPER_THEATER_CLOSED, "UINewspaperTheaterClosed", newspaper},
      {NEWSPAPER_ROLE_CHANGE, "UINewspaperRoleChange", newspaper},
      {NEWSPAPER_DUBIOUS_VISITS, "UINewspaperDubiousVisits", newspaper},
      {EDWARDS_DIARY_5_APRIL, "UIEdwardsDiary5April", diary},
      {EDWARDS_DIARY_20_APRIL, "UIEdwardsDiary20April", diary},
      {EDWARDS_DIARY_25_APRIL, "UIEdwardsDiary25April", diary},
      {EDWARDS_DIARY_28_APRIL, "UIEdwardsDiary28April", diary},
      {EDWARDS_DIARY_1_MAY, "UIEdwardsDiary1May", diary},
      {EDWARDS_DIARY_5_MAY, "UIEdwardsDiary5May", diary},
      {EDWARDS_DIARY_12_MAY, "UIEdwardsDiary12May", diary},
      {EDWARDS_DIARY_6_JULY, "UIEdwardsDiary6July", diary},
      {EDWARDS_DIARY_17_MAY, "UIEdwardsDiary17May", diary},
      {EDWARDS_DIARY_24_APRIL, "UIEdwardsDiary24April", diary},
  };
  AddStoryRows(Family::Page, rows);
}

void RegisterCardsAndCaskets() {
  using enum CutsceneDialogType;
  // BIG_TEXT gives its title's path and then its text's by position, while the cards with only a
  // text name the field. WEDDING_EFFECT has no row, so it names no label at all.
  const std::initializer_list<StoryWindowRow<UICutsceneTextCard>> cards{
      {TEXT, "UICutsceneBlackWithText", {.text = "text", .has_background = true}},
      {TEXT_ON_WHITE, "UICutsceneWhiteWithText", {.text = "text", .has_background = true}},
      {BIG_TEXT, "UICutsceneBigText", {"pivot_anchor/pivot_anim/title_text", "pivot_anchor/pivot_anim/text"}},
      {BOOKSHOP_TEXT, "UICutsceneBookshopScreen", {.text = "pivot_anchor/pivot_anim/text"}},
      {WEDDING_EFFECT, "UICutsceneWeddingEffect"},
  };
  AddStoryRows(Family::Card, cards);
  // The caskets differ in when their extra animation is named: CASKET_OPENING has it among its
  // states, CASKET_BROKEN and CASKET_LETTERS as a farewell, and the plain CASKET has none.
  const std::initializer_list<StoryWindowRow<UICutsceneCasket>> caskets{
      {CASKET, "UICutsceneCasket"},
      {CASKET_OPENING, "UICutsceneCasketOpening", {.states = {"casket_opening"}}},
      {CASKET_BROKEN, "UICutsceneCasketBroken", {.farewell = "casket_break"}},
      {CASKET_LETTERS, "UICutsceneCasketLetters", {.farewell = "casket_open_letters"}},
  };
  AddStoryRows(Family::Casket, caskets);
}

}  // namespace

// Replaces the type's whole entry, own_window included, so the last call for a type wins.
void StoryWindow::Add(CutsceneDialogType type, const StoryWindow& window) {
  story_windows[type] = window;
}

const StoryWindow* StoryWindow::Of(CutsceneDialogType type) {
  // Uses find because the index operator would insert an empty entry for an unknown type, and the
  // caller would get that in place of null.
  const auto found = story_windows.find(type);
  return found == story_windows.end() ? nullptr : &found->second;
}

void RegisterStoryWindows() {
  // Runs before the registrations below, so an entry that it adds for one of their types is
  // replaced by theirs.
  DescribeStoryWindows();
  using enum CutsceneDialogType;
  RegisterLetters();
  RegisterStoryItems();
  RegisterPages();
  RegisterCardsAndCaskets();
  // The only entry made here without a window, so whoever reads the table must look at the family
  // or test the pointer before using it.
  story_windows[DIALOG] = {Family::Cues, nullptr};
  AddStoryWindow<UICutsceneCharacterFact>(FACT, Family::Fact);
  AddStoryWindow<UICutsceneCharacterFactFirst>(FACT_FIRST, Family::Fact);
  AddStoryWindow<UICutsceneWeddingText>(WEDDING_TEXT, Family::SmartCard);
  // A family doesn't imply a class. This window and the preview are in Family::Page, yet neither
  // is a UICutscenePage, so code that handles the family can't count on a row being there.
  AddStoryWindow<UICutsceneWeddingAnimation>(WEDDING_ANIMATION, Family::Page);
  AddStoryWindow<UICutsceneWeddingDress>(WEDDING_DRESS, Family::PagedNote);
  AddStoryWindow<UICutscenePreview>(PREVIEW, Family::Page);
  AddStoryWindow<UICutsceneGvntIntro>(TEXT_GVNT_INTRO, Family::GvntIntro);
  AddStoryWindow<UICutsceneSkip>(SKIP, Family::Skip);
  AddStoryWindow<UICutsceneIntroLocationPan>(INTRO_LOCATION_PAN, Family::LocationPan);
  // No dialog type leads to this window, so it is registered without an entry in story_windows.
  // LocationBackgroundImage opens it directly by its class.
  WindowClass::Register<UILocationBackgroundImageImpl>(
      {.prefab = "ui/location_bg_container", .sorting_layer = "Sprites", .type = UIType::NONE, .has_tint = false});
  // The cutscene ends them.
  NeedsOpener::Add<UICutsceneCharacterFactBase, UICutsceneTextCard, UICutsceneWeddingText, UICutsceneGvntIntro,
                   UICutsceneIntroLocationPan>();
}

}  // namespace game

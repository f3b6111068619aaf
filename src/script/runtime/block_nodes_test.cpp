/*
 * Checks the order in which blocks start, run, end and undo their children. TraceOf has Parse
 * build a tree from its text, ticks the root and returns `trace`, to which each Leaf adds its
 * steps; a case passes when this equals the expected text. The trace, the interpreter's flow state
 * and its value stack outlast a case, so TraceOf clears the first at its start and resets the
 * others at its end.
 */
#include "script/runtime/block_nodes.h"

#include <gtest/gtest.h>

#include <cctype>

#include "script/runtime/task_manager.h"

namespace game {
namespace {

// Trees are written as block(child child ...). A leaf is a letter and how it ends:
//   a succeeds at once, a2 after two ticks of waiting, a- fails at once, a2- after two ticks, a* never ends
//   T and N push true and false; W2 pushes true twice, then false
// The trace shows +a for init, a for execute, /a for deinit and ~a for defer. Every tick ends with the result and a
// bar.

std::string trace;

class Leaf : public BehaviorTreeNode {
 public:
  Leaf(char name, int waits, bool fails, bool ends) : name(name), waits(waits), fails(fails), ends(ends) {}
  void init() override {
    left = waits;
    Note('+');
  }
  BHS execute() override {
    Note(0);
    // For a2 left goes 2, 1, 0: two ticks answer RUNNING and the third ends. init sets it again,
    // so a leaf waits as long in each round of a loop.
    if (!ends || left-- > 0) return BHS::RUNNING;
    return fails ? BHS::FAILURE : BHS::SUCCESS;
  }
  void deinit() override { Note('/'); }
  void defer() override { Note('~'); }

 private:
  void Note(char what) {
    if (what) trace += what;
    trace += name;
    trace += ' ';
  }
  char name;
  int waits;
  bool fails;
  bool ends;
  int left = 0;
};

class Condition : public BehaviorTreeTerminalNode {
 public:
  explicit Condition(int times) : times(times) {}
  // init doesn't renew the count, so it runs out over the rounds: W2 compares 2, 1, 0 with 0 and
  // pushes true, true, false, while N starts at 0 and pushes false at once.
  void init() override { Interpreter::instance().PushValue(DynVal::NewBool(times-- > 0)); }

 private:
  int times;
};

std::unique_ptr<BehaviorTreeInternalNode> Block(const std::string& name) {
  if (name == "seq") return MakeNode<SequentialNode>();
  if (name == "seq_") return MakeNode<SequentialNode_>();
  if (name == "group") return MakeNode<GroupNode>();
  if (name == "eval") return MakeNode<EvalNode>();
  if (name == "paral") return MakeNode<ParallelNode>();
  if (name == "all") return MakeNode<ParallelAllNode>();
  if (name == "prio") return MakeNode<PriorityNode>();
  if (name == "defer") return MakeNode<DeferNode>();
  if (name == "forever") return MakeNode<ForeverNode>();
  if (name == "until_fail") return MakeNode<MonitorFailureNode>();
  if (name == "until_ok") return MakeNode<MonitorSuccessNode>();
  if (name == "if") return MakeNode<IfNode>();
  if (name == "while") return MakeNode<LoopNode>();
  if (name == "not") return MakeNode<InvertNode>();
  throw Error("no block " + name);
}

// Leaves `at` behind what it has read, which is how the loop below gets from child to child. An
// opening bracket makes a name a block; the words without one must be tested before the leaf,
// which keeps only the first letter of its name.
NodePtr Parse(const char*& at) {
  std::string name;
  while (std::isalpha(*at) || *at == '_') name += *at++;
  if (*at == '(') {
    auto block = Block(name);
    for (++at; *at != ')';) {
      if (*at == ' ')
        ++at;
      else
        block->addChild(Parse(at));
    }
    ++at;
    return block;
  }
  if (name == "break") return MakeNode<BreakNode>();
  if (name == "return") return MakeNode<ReturnNode>();
  if (name == "yield") return MakeNode<builtin::yield>();
  if (name == "check") return MakeNode<builtin::check>();
  int number = 0;
  while (std::isdigit(*at)) number = number * 10 + (*at++ - '0');
  if (name == "T") return MakeNode<Condition>(1 << 20);
  if (name == "N") return MakeNode<Condition>(0);
  if (name == "W") return MakeNode<Condition>(number);
  const bool fails = *at == '-';
  const bool ends = *at != '*';
  if (fails || !ends) ++at;
  return MakeNode<Leaf>(name[0], number, fails, ends);
}

std::string TraceOf(const char* tree, int ticks, bool stop) {
  trace.clear();
  const NodePtr root = Parse(tree);
  // BHS counts NONE, SUCCESS, FAILURE, RUNNING from 0, so the answer indexes this string, 3 giving
  // R. The right side ticks the tree first, so its steps stand before the letter.
  for (; ticks > 0; --ticks) trace += std::string(1, "NSFR"[int(root->run())]) + "| ";
  if (stop) root->stop();
  Interpreter& interpreter = Interpreter::instance();
  interpreter.execution_flow_state = ExecutionFlowState::Regular;
  interpreter.PopValuesUntilMark(0, nullptr);
  // Removes the blank after the last step or bar, which the expected texts lack.
  trace.resize(trace.find_last_not_of(' ') + 1);
  return trace;
}

struct Case {
  const char* tree;
  int ticks;
  const char* trace;
  // Set where the trace goes on after the last bar with what stop does.
  bool stop = false;
};

class BlockRules : public testing::TestWithParam<Case> {};

TEST_P(BlockRules, RunInThisOrder) {
  const Case& test = GetParam();
  EXPECT_EQ(TraceOf(test.tree, test.ticks, test.stop), test.trace) << test.tree;
}

// In seq(a b1 c) b waits in the first tick and goes on in the second without a new +b; ~c ~b ~a
// comes before the S because run calls deinit before it answers. With eval(a-) the failure becomes
// a false on the stack, at which check fails, so b never starts.
INSTANTIATE_TEST_SUITE_P(Sequences, BlockRules,
                         testing::Values(Case{"seq()", 1, "S|"},  //
                                         Case{"seq(a b1 c)", 2, "+a a /a +b b R| b /b +c c /c ~c ~b ~a S|"},
                                         Case{"seq(a b- c)", 1, "+a a /a +b b /b ~b ~a F|"},
                                         Case{"seq(a b* c)", 1, "+a a /a +b b R| /b ~b ~a", true},
                                         // What a group did is undone only when the block around it ends.
                                         Case{"seq(group(a b) c)", 1, "+a a /a +b b /b +c c /c ~c ~b ~a S|"},
                                         Case{"group(a b1)", 2, "+a a /a +b b R| b /b S| ~b ~a", true},
                                         Case{"seq_(a- b)", 1, "+a a /a ~a S|"},
                                         Case{"seq(eval(a-) check b)", 1, "+a a /a ~a F|"},
                                         Case{"seq(eval(a) check b)", 1, "+a a /a ~a +b b /b ~b S|"}));

// A block ends within the tick that decides it: in paral(a1 b*) a ends in the second tick, so b
// gets no turn there and is just ended and undone. In all(a1 b- c) the failure of b keeps c from
// starting.
INSTANTIATE_TEST_SUITE_P(Parallels, BlockRules,
                         testing::Values(Case{"paral()", 2, "R| R|"},
                                         Case{"paral(a1 b*)", 2, "+a a +b b R| a /a /b ~b ~a S|"},
                                         Case{"paral(a* b1-)", 2, "+a a +b b R| a b /b /a ~b ~a F|"},
                                         Case{"paral(defer(d) a1)", 2, "+a a R| a /a ~a +d d /d ~d S|"},
                                         Case{"all()", 1, "S|"}, Case{"all(a b1)", 2, "+a a /a +b b R| b /b ~b ~a S|"},
                                         Case{"all(a1 b- c)", 1, "+a a +b b /b /a ~b ~a F|"},
                                         Case{"all(defer(d) a)", 1, "+a a /a ~a +d d /d ~d S|"}));

// In if(N a T b1 c) N sends the search on to T, which picks b; the second tick goes straight to b.
// In prio(a1- b1) the second tick sees a fail and b start, the third sees b succeed.
INSTANTIATE_TEST_SUITE_P(Choices, BlockRules,
                         testing::Values(Case{"prio()", 1, "S|"}, Case{"prio(a- b c)", 1, "+a a /a +b b /b ~b ~a S|"},
                                         Case{"prio(a1- b1)", 3, "+a a R| a /a +b b R| b /b ~b ~a S|"},
                                         Case{"prio(a- b-)", 1, "+a a /a +b b /b ~b ~a F|"},
                                         Case{"prio(defer(d) a-)", 1, "+a a /a ~a +d d /d ~d F|"},
                                         Case{"if(N a)", 1, "S|"}, Case{"if(N a b)", 1, "+b b /b ~b S|"},
                                         Case{"if(N a T b1 c)", 2, "+b b R| b /b ~b S|"},
                                         Case{"not(a)", 1, "+a a /a F| ~a", true},
                                         Case{"not(a1-)", 2, "+a a R| a /a S|"}));

// while(W2 seq(a)) does two rounds and the failing third test in one tick. until_fail(a) has no ~a
// in its first tick because stop calls deinit only at RUNNING, which Finish sets after that round.
// In until_ok(yield a-) the undoing resets yield to NONE, so it waits again in the third tick.
INSTANTIATE_TEST_SUITE_P(Loops, BlockRules,
                         testing::Values(Case{"while(N a)", 1, "S|"},
                                         Case{"while(W2 seq(a))", 1, "+a a /a ~a +a a /a ~a S|"},
                                         Case{"while(W2 seq(a1))", 3, "+a a R| a /a ~a +a a R| a /a ~a S|"},
                                         Case{"while(T seq(a break b))", 1, "+a a /a ~a S|"},
                                         Case{"while(T a-)", 1, "+a a /a ~a F|"},
                                         Case{"forever(a)", 2, "+a a /a ~a R| +a a /a ~a R|"},
                                         Case{"forever(a1 b-)", 3, "+a a R| a /a +b b /b ~b ~a R| +a a R|"},
                                         // The break leaves the inner block, too, and undoes it.
                                         Case{"forever(a seq(b yield break) c)", 2, "+a a /a +b b /b R| ~b ~a S|"},
                                         // The first round of these two is cleaned up together with the second.
                                         Case{"until_fail(a)", 2, "+a a /a R| +a a /a ~a R|"},
                                         Case{"until_fail(a1-)", 2, "+a a R| a /a ~a S|"},
                                         Case{"until_ok(yield a-)", 3, "R| +a a /a ~a R| R|"},
                                         Case{"until_ok(a1)", 2, "+a a R| a /a ~a S|"}));

// Undoing goes backwards, so the place of the defer counts: when it stands before a, d runs after
// ~a, and when it stands behind a, d runs before ~a. The last case needs Util::DEBUG off; with it
// on, the seq that still waits would raise an error.
INSTANTIATE_TEST_SUITE_P(Defers, BlockRules,
                         testing::Values(Case{"seq(defer(d e) a b1)", 2,
                                              "+a a /a +b b R| b /b ~b ~a +d d /d +e e /e ~e ~d S|"},
                                         Case{"seq(defer(d) a-)", 1, "+a a /a ~a +d d /d ~d F|"},
                                         Case{"seq(defer(d) a*)", 1, "+a a R| /a ~a +d d /d ~d", true},
                                         Case{"seq(a defer(d))", 1, "+a a /a +d d /d ~d ~a S|"},
                                         // There is no second tick for one that waits, but it is undone all the same.
                                         Case{"seq(defer(seq(d e1)) a)", 1, "+a a /a ~a +d d /d +e e /e ~e ~d S|"}));

TEST(BlockNodes, RefuseTheWrongNumberOfChildren) {
  const std::pair<const char*, const char*> cases[] = {{"not(a b)", "One child is expected, given 2"},
                                                       {"if(a)", "Bad children count: 1"},
                                                       {"while(a)", "Bad children count: 1"}};
  for (const auto& [tree, message] : cases) {
    try {
      // One tick will do: init refuses the count before a child has run, so neither flow nor stack
      // needs the reset that the throw skips in TraceOf.
      TraceOf(tree, 1, false);
      ADD_FAILURE() << tree;
    } catch (const Error& error) {
      EXPECT_STREQ(error.what(), message);
    }
  }
}

}  // namespace
}  // namespace game

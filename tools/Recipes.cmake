# A target that runs a tool, and runs it again whenever the tool or one of its recipes has changed.
#   add_made_from_recipes(textures COMMENT "Painting" COMMAND painter FROM TO RECIPES ${recipes})
function(add_made_from_recipes target)
  cmake_parse_arguments(PARSE_ARGV 1 given "" COMMENT "COMMAND;RECIPES")
  list(GET given_COMMAND 0 tool)
  set(stamp ${CMAKE_CURRENT_BINARY_DIR}/${target}.made)
  add_custom_command(
    OUTPUT ${stamp}
    COMMAND ${given_COMMAND}
    COMMAND ${CMAKE_COMMAND} -E touch ${stamp}
    DEPENDS ${tool} ${given_RECIPES}
    COMMENT ${given_COMMENT}
    VERBATIM)
  add_custom_target(${target} DEPENDS ${stamp})
endfunction()
